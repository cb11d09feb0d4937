import { expect, test } from 'vitest';
import { calendarMonth, calendarQuarter, profitAndLoss } from './profit-and-loss';

test.each([
  [8000, -2000, -25],
  [0, -10_000, 0],
  [40_000, 30_000, 75],
])('revenue of %i against costs of 10000', (revenueNetCents, profitCents, marginPercent) => {
  const figures = { revenueNetCents, expenseCostCents: 6000, labourCents: 4000, year: 2027 };
  expect(profitAndLoss(figures)).toEqual({ ...figures, costsCents: 10_000, profitCents, marginPercent });
});

test.each([
  ['2024-02-10', '2024-02-01', '2024-02-29', '2024-01-01', '2024-03-31'],
  ['2023-02-28', '2023-02-01', '2023-02-28', '2023-01-01', '2023-03-31'],
  ['2024-08-15', '2024-08-01', '2024-08-31', '2024-07-01', '2024-09-30'],
  ['2024-12-31', '2024-12-01', '2024-12-31', '2024-10-01', '2024-12-31'],
])('the month and quarter of %s', (day, monthFrom, monthTo, quarterFrom, quarterTo) => {
  expect(calendarMonth(day)).toEqual({ from: monthFrom, to: monthTo });
  expect(calendarQuarter(day)).toEqual({ from: quarterFrom, to: quarterTo });
});
