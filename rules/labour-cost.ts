import { daysBetween } from './days-between';
import { knownText } from './known-text';
import { roundHalfUp } from './money';

export const PAY_TYPES = ['unpaid', 'hourly', 'salary'] as const;
export type PayType = (typeof PAY_TYPES)[number];

export const SALARY_PERIODS = ['week', 'month', 'year'] as const;
export type SalaryPeriod = (typeof SALARY_PERIODS)[number];

const SALARY_PERIOD_DAYS: Record<SalaryPeriod, number> = { week: 7, month: 365 / 12, year: 365 };

/** What one person is paid, with the hours they worked in a period. */
export interface PersonPay {
  payType: PayType;
  /** Worked time only, without breaks and travel. */
  hours: number;
  hourlyRateCents: number | null;
  salaryCents: number | null;
  salaryPeriod: SalaryPeriod;
}

export type LabourLine<Person extends PersonPay> = Person & { costCents: number; missingRate: boolean };

export interface LabourSummary<Person extends PersonPay> {
  lines: LabourLine<Person>[];
  totalHours: number;
  totalCostCents: number;
  hourlyCostCents: number;
  salaryCostCents: number;
  hasMissingRates: boolean;
}

/** Suggestions: a business names its other expenses as it likes. */
export const BUSINESS_EXPENSE_CATEGORIES = [
  'rent',
  'utilities',
  'insurance',
  'supplies',
  'fuel',
  'tools',
  'vehicle',
  'professional',
  'marketing',
  'training',
  'software',
  'other',
] as const;

export function parsePayType(value: unknown): PayType | null {
  return knownText(PAY_TYPES, value);
}

export function parseSalaryPeriod(value: unknown): SalaryPeriod | null {
  return knownText(SALARY_PERIODS, value);
}

export function parseBusinessExpenseCategory(value: unknown): string | null {
  return (typeof value === 'string' && value.trim()) || null;
}

/** The days of a period, both ends included; 0 when it ends before it starts or an end is no date. */
export function daysInRange(from: string, to: string): number {
  return Math.max(daysBetween(from, to) + 1 || 0, 0);
}

/** What the person cost over that many days; a salary counts whether or not they clocked in. */
export function personCostCents(pay: PersonPay, days: number): number {
  switch (pay.payType) {
    case 'hourly':
      return roundHalfUp(pay.hours * (pay.hourlyRateCents ?? 0));
    case 'salary':
      return pay.salaryCents
        ? roundHalfUp((pay.salaryCents / SALARY_PERIOD_DAYS[pay.salaryPeriod]) * days)
        : 0;
    default:
      return 0;
  }
}

export function hasMissingRate(pay: PersonPay): boolean {
  if (pay.payType === 'hourly') return pay.hours > 0 && pay.hourlyRateCents === null;
  return pay.payType === 'salary' && pay.salaryCents === null;
}

export function summariseLabour<Person extends PersonPay>(
  people: readonly Person[],
  period: { from: string; to: string },
): LabourSummary<Person> {
  const days = daysInRange(period.from, period.to);
  const lines = people
    .map((person) => ({
      ...person,
      costCents: personCostCents(person, days),
      missingRate: hasMissingRate(person),
    }))
    .sort((a, b) => b.costCents - a.costCents || b.hours - a.hours);
  const costOf = (type: PayType) =>
    lines.reduce((total, line) => total + (line.payType === type ? line.costCents : 0), 0);
  const hourlyCostCents = costOf('hourly');
  const salaryCostCents = costOf('salary');
  return {
    lines,
    totalHours: lines.reduce((total, line) => total + line.hours, 0),
    totalCostCents: hourlyCostCents + salaryCostCents,
    hourlyCostCents,
    salaryCostCents,
    hasMissingRates: lines.some((line) => line.missingRate),
  };
}
