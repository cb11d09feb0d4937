/*
 * Checks the estimate drawn from earlier jobs, the text for a duration and the merging of
 * overlapping work.
 */
import { expect, test } from 'vitest';
import { estimateJobDuration, formatDurationMinutes, workedMinutes } from './job-duration';

// The figures are middle, low, high and count. Sorted, the first case is 30, 45, 60, 90: its
// median of 52.5 rounds to 55, the nearest step of five with halves going up.
test.each([
  ['the middle half', [90, 30, 60, 45], undefined, [55, 40, 70, 4]],
  ['incredible times aside', [4, 5, 720, 721, 60], undefined, [60, 35, 390, 3]],
  ['too few', [30, 60], undefined, null],
  ['one is enough when asked for', [58], 1, [60, 60, 60, 1]],
  ['none is enough when asked for', [], 0, [5, 5, 5, 0]],
])('a duration from earlier jobs: %s', (_case, minutes, minSamples, figures) => {
  const samples = minutes.map((worked, index) => ({ title: `Boiler-service ${index}`, minutes: worked }));
  const other = { title: 'Boiler swap', minutes: 300 };
  const estimate = estimateJobDuration({
    title: ' BOILER  service!',
    samples: [other, ...samples],
    minSamples,
  });
  expect(estimate && Object.values(estimate)).toEqual(figures);
});

test('a title without letters is like no other', () => {
  // Both titles reduce to an empty key, which must not count as a match.
  const samples = Array.from({ length: 3 }, () => ({ title: '12', minutes: 60 }));
  expect(estimateJobDuration({ title: '34', samples })).toBeNull();
});

test.each([
  [-5, '0m'],
  [59.5, '1h'],
  [90, '1h 30m'],
])('%d minutes read %s', (minutes, text) => {
  expect(formatDurationMinutes(minutes)).toBe(text);
});

test('time that two people worked together counts once', () => {
  const entry = (from: string, to: string | null, entryType = 'work') => ({
    entryType,
    clockIn: `2027-03-01T${from}:00Z`,
    clockOut: to && `2027-03-01T${to}:00Z`,
  });
  const entries = [
    entry('13:00', '13:30'),
    entry('10:00', '12:00'),
    entry('09:00', '11:00'),
    entry('09:30', '10:00'),
    entry('12:00', '12:15'),
    entry('12:15', '12:45', 'break'),
    entry('14:00', null),
    entry('16:00', '15:00'),
  ];
  // 09:00 to 12:00 gives 180 minutes, then 15 and 30 more. The break, the open entry and the one
  // that ends before it starts add nothing.
  expect(workedMinutes(entries)).toBe(225);
  expect(workedMinutes([])).toBe(0);
});
