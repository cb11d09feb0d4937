import { addDays, addMonths, startOfMonth } from './day-keys';

export interface ProfitAndLossInput {
  revenueNetCents: number;
  expenseCostCents: number;
  labourCents: number;
}

/** Both days belong to the period. */
export interface DayPeriod {
  from: string;
  to: string;
}

/** Adds the result to the figures; any others that they carry pass through. */
export function profitAndLoss<Input extends ProfitAndLossInput>(input: Input) {
  const costsCents = input.expenseCostCents + input.labourCents;
  const profitCents = input.revenueNetCents - costsCents;
  const marginPercent = input.revenueNetCents > 0 ? (profitCents / input.revenueNetCents) * 100 : 0;
  return { ...input, costsCents, profitCents, marginPercent };
}

export function calendarMonth(day: string): DayPeriod {
  return { from: startOfMonth(day), to: addDays(addMonths(day, 1), -1) };
}

export function calendarQuarter(day: string): DayPeriod {
  const monthsIntoQuarter = (Number(day.slice(5, 7)) - 1) % 3;
  const from = addMonths(day, -monthsIntoQuarter);
  return { from, to: addDays(addMonths(from, 3), -1) };
}
