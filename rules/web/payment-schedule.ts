import { roundToCent } from '../money';

/** A part of a job's price that is invoiced when it is reached. Amounts are in major units. */
export interface Milestone {
  amount: number;
  invoiceId: string | null;
}

export interface ScheduleSummary {
  subtotal: number;
  scheduled: number;
  invoiced: number;
  unscheduled: number;
  /** The milestones ask for more than the job is worth. */
  overScheduled: boolean;
}

const sumOf = (milestones: readonly Pick<Milestone, 'amount'>[]) =>
  milestones.reduce((total, { amount }) => total + amount, 0);

export function summariseSchedule(milestones: readonly Milestone[], jobValue: number): ScheduleSummary {
  const scheduled = roundToCent(sumOf(milestones));
  return {
    subtotal: roundToCent(jobValue),
    scheduled,
    invoiced: roundToCent(sumOf(milestones.filter(({ invoiceId }) => invoiceId))),
    unscheduled: Math.max(roundToCent(jobValue - scheduled), 0),
    overScheduled: roundToCent(scheduled - jobValue) > 0,
  };
}

export function amountForPercent(jobValue: number, percent: number): number {
  return roundToCent((jobValue * percent) / 100);
}

/** To two decimals; null for a job without a value. */
export function percentForAmount(jobValue: number, amount: number): number | null {
  return jobValue > 0 ? roundToCent((amount / jobValue) * 100) : null;
}

/** What a last milestone must be to complete the schedule. */
export function finalMilestoneAmount(
  otherMilestones: readonly Pick<Milestone, 'amount'>[],
  jobValue: number,
): number {
  return Math.max(roundToCent(jobValue - sumOf(otherMilestones)), 0);
}
