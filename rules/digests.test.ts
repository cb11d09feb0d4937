/*
 * Checks when a digest is due, the time it covers, the sections it takes and the wording of its
 * summary.
 */
import { expect, test } from 'vitest';
import {
  DIGEST_SECTION_IDS,
  digestFigures,
  digestHasContent,
  digestPeriod,
  digestSummaryLine,
  isDigestDue,
  parseDigestSections,
} from './digests';

const now = '2024-05-20T08:00:00.000Z';

// With five minutes of grace a daily digest is due after 23 hours 55 minutes: a sending at 08:05
// the day before just qualifies, one at 08:06 does not.
test.each([
  ['off', null, false],
  ['daily', null, true],
  ['daily', 'never', true],
  ['daily', '2024-05-19T08:05:00.000Z', true],
  ['daily', '2024-05-19T08:06:00.000Z', false],
  ['weekly', '2024-05-13T08:05:00.000Z', true],
  ['weekly', '2024-05-13T08:06:00.000Z', false],
])('a %s digest last sent at %s is due: %s', (frequency, last, due) => {
  expect(isDigestDue(frequency, last, now)).toBe(due);
});

// Four days back is the limit and still counts, so 16 May is kept while 10 May falls back to a
// single day.
test.each([
  ['2024-05-18T08:00:00.000Z', '2024-05-18T08:00:00.000Z'],
  ['2024-05-16T08:00:00.000Z', '2024-05-16T08:00:00.000Z'],
  ['2024-05-10T08:00:00.000Z', '2024-05-19T08:00:00.000Z'],
  [undefined, '2024-05-19T08:00:00.000Z'],
])('a daily digest last sent at %s covers the time from %s', (last, from) => {
  expect(digestPeriod('daily', last, now)).toEqual({ from, to: now });
});

test('stored sections come in the order of the digest', () => {
  // An unknown id is dropped, and a repeated one appears once.
  const stored = ['outstanding', 'jobs_completed', 'weather', 'jobs_completed'];
  expect(parseDigestSections(stored)).toEqual(['jobs_completed', 'outstanding']);
  // An empty list and values that are no list all mean every section.
  expect([[], 'outstanding', null].map(parseDigestSections)).toEqual(Array(3).fill(DIGEST_SECTION_IDS));
});

const none = {
  jobsCompleted: 0,
  jobsScheduled: 0,
  collectedCents: 0,
  invoicesRaised: 0,
  estimatesSent: 0,
  estimatesApproved: 0,
  newCustomers: 0,
  outstandingCents: 0,
};

test('the summary line counts in words', () => {
  // Sections at zero are left out, so only the two set here show.
  const line = (jobsCompleted: number) =>
    digestSummaryLine(
      digestFigures({ ...none, jobsCompleted, collectedCents: 12345 }, DIGEST_SECTION_IDS),
      (cents) => `€${cents / 100}`,
    );
  expect(line(1)).toBe('1 job completed · €123.45 collected');
  expect(line(2)).toBe('2 jobs completed · €123.45 collected');
});

test('money still outstanding is no news', () => {
  expect(digestHasContent({ ...none, outstandingCents: 500 })).toBe(false);
  expect(digestHasContent({ ...none, newCustomers: 1 })).toBe(true);
  // The new customer does not count when its section is not chosen.
  expect(digestHasContent({ ...none, newCustomers: 1 }, ['collected'])).toBe(false);
});
