/*
 * Checks when statements fall due and which period they are recorded under.
 */
import { expect, test } from 'vitest';
import { initialLastRunPeriod, statementRunDecision } from './statement-runs';

const monthly = { enabled: true, cadence: 'monthly', dayOfMonth: 15, dayOfWeek: 0 };
const weekly = { ...monthly, cadence: 'weekly' };

// 14 December 2026 is a Monday, so Sunday the 20th closes that week rather than opening it. A
// monthly run missed on the 15th is still due on the 20th, unless its period is already recorded.
test.each([
  [monthly, '2026-12-14', false, '2026-12'],
  [monthly, '2026-12-20', true, '2026-12'],
  [{ ...monthly, lastRunPeriod: '2026-12' }, '2026-12-20', false, '2026-12'],
  [{ ...monthly, lastRunPeriod: '2026-12' }, '2027-01-15', true, '2027-01'],
  [{ ...monthly, enabled: false }, '2026-12-15', false, '2026-12'],
  [weekly, '2026-12-19', false, 'W2026-12-14'],
  [weekly, '2026-12-20', true, 'W2026-12-14'],
  [{ ...weekly, dayOfWeek: 1 }, '2026-12-14', true, 'W2026-12-14'],
  [{ ...weekly, dayOfWeek: 1, lastRunPeriod: 'W2026-12-14' }, '2026-12-20', false, 'W2026-12-14'],
])('statements of %j are due on %s: %s', (settings, today, due, periodKey) => {
  expect(statementRunDecision(settings, today)).toEqual({ due, periodKey });
});

// Noon UTC on 31 December is already 1 January in Auckland.
test('the first period is that of the business, not of UTC', () => {
  expect(initialLastRunPeriod('monthly', 'Pacific/Auckland', '2026-12-31T12:00:00Z')).toBe('2027-01');
});
