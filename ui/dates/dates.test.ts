import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setTranslationLanguage } from '@/i18n';
import { dayKey, formatDate, formatDateTime, formatDayRange, formatRecent, formatTime } from './dates';

const at = (text: string) => vi.setSystemTime(new Date(text));

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.stubEnv('TZ', 'Europe/Berlin');
  at('2026-03-05T12:00:00');
  setTranslationLanguage('de');
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllEnvs();
  setTranslationLanguage();
});

test('a calendar day is the same day in every zone', () => {
  for (const timeZone of [undefined, 'Pacific/Honolulu', 'Pacific/Kiritimati']) {
    expect(formatDate('2026-03-05', { timeZone })).toBe('5. März');
    expect(formatRecent('2026-02-11', { timeZone })).toBe('11. Feb.');
  }
});

test('a phone that travels still tells the right day', () => {
  for (const zone of ['Europe/London', 'Asia/Tokyo', 'America/New_York']) {
    vi.stubEnv('TZ', zone);
    expect(formatDate('2026-03-05', { weekday: 'long' })).toBe('Donnerstag, 5. März');
    expect(formatTime('2026-03-05T08:15:00')).toBe('08:15');
  }
});

test('an instant follows the clocks of its zone', () => {
  const late = '2026-03-05T23:30:00Z';
  expect([formatDate(late), formatDate(late, { timeZone: 'America/New_York' })]).toEqual([
    '6. März',
    '5. März',
  ]);
  expect(formatTime(late, { timeZone: 'America/New_York' })).toBe('18:30');
  expect(formatDateTime(late, { weekday: 'short' })).toBe('Fr., 6. März, 00:30');
});

test('the year shows when it is not this one', () => {
  const newYearsEve = '2025-12-31T22:30:00';
  expect(formatDate(newYearsEve)).toBe('31. Dez. 2025');
  expect(formatDate(newYearsEve, { year: 'never' })).toBe('31. Dez.');
  at('2025-12-31T23:00:00');
  expect(formatDate(newYearsEve)).toBe('31. Dez.');
  expect(formatDate(newYearsEve, { year: 'always', month: 'long' })).toBe('31. Dezember 2025');
});

test('what is no date never fails', () => {
  expect(formatDate('soon')).toBe('soon');
  expect(formatDate('soon', { fallback: '—' })).toBe('—');
  expect(formatDate(null, { fallback: '' })).toBe('');
  expect([formatDate(undefined), formatTime('soon'), formatDateTime(''), formatRecent('soon')]).toEqual(
    Array(4).fill(''),
  );
  expect(formatTime('2026-03-05T08:00:00', { timeZone: 'Nowhere/Land' })).toBe('08:00');
});

test.each([
  ['2026-03-05T08:15:00', {}, '08:15'],
  ['2026-03-04T08:15:00', { weekdayThisWeek: true }, 'Mi'],
  ['2026-02-25T08:15:00', { weekdayThisWeek: true }, '25. Feb.'],
  ['2025-02-25T08:15:00', { withTime: true }, '25. Feb., 08:15'],
  // Noon here is still yesterday evening on Hawaii's clocks, and so is this moment of this morning.
  ['2026-03-05T10:30:00', { timeZone: 'Pacific/Honolulu' }, '23:30'],
])('%s with %o is "%s"', (value, options, text) => {
  at('2026-03-05T12:00:00');
  if ('timeZone' in options) at('2026-03-05T10:45:00');
  expect(formatRecent(value, options)).toBe(text);
});

test("days are written in the device's calendar", () => {
  expect(dayKey(new Date('2026-03-05T23:30:00Z'))).toBe('2026-03-06');
  expect(formatDayRange('2026-03-05', '2026-03-05')).toBe('5. März');
  expect(formatDayRange('2026-03-05', '2026-03-07')).toBe('5. März – 7. März');
});
