import { expect, test } from 'vitest';
import { recurrenceOccurrence } from './recurrence';

test.each([
  ['monthly', '2024-01-31T09:00:00.000Z', 1, 'UTC', '2024-02-29T09:00:00.000Z'],
  ['monthly', '2024-01-31T09:00:00.000Z', 2, 'UTC', '2024-03-31T09:00:00.000Z'],
  ['monthly', '2024-12-31T23:30:00.000Z', 2, 'America/New_York', '2025-02-28T23:30:00.000Z'],
  ['weekly', '2024-03-25T09:00:00.000Z', 1, 'Europe/London', '2024-04-01T08:00:00.000Z'],
  ['biweekly', '2024-01-10T14:00:00.000Z', 2, undefined, '2024-02-07T14:00:00.000Z'],
  ['weekly', '2024-01-10T14:00:25.500Z', 0, 'Mars/Olympus', '2024-01-10T14:00:00.000Z'],
  ['weekly', 'soon', 3, 'UTC', 'soon'],
] as const)('%s from %s, booking %i in %s: %s', (frequency, first, index, zone, start) => {
  expect(recurrenceOccurrence(first, frequency, index, zone)).toBe(start);
});
