import { groupBy } from './group-by';
import type { PayType } from './labour-cost';
import { roundHalfUp } from './money';

export const COMMISSION_BASES = ['collected', 'invoiced', 'job_profit'] as const;
export type CommissionBasis = (typeof COMMISSION_BASES)[number];

export interface CommissionRule {
  teamMemberId: string;
  basis: CommissionBasis;
  percent: number;
}

/** A job's money in the period of the report. */
export interface JobFigures {
  jobId: string;
  jobTitle: string;
  teamMemberIds: readonly string[];
  collectedCents: number;
  invoicedCents: number;
  costCents: number;
}

export interface CommissionLine extends CommissionRule {
  jobId: string;
  jobTitle: string;
  baseCents: number;
  /** How many members shared the job. */
  shareCount: number;
  amountCents: number;
}

export interface CommissionSummary extends CommissionRule {
  jobCount: number;
  baseCents: number;
  amountCents: number;
}

export function isCommissionBasis(value: unknown): value is CommissionBasis {
  return COMMISSION_BASES.some((basis) => basis === value);
}

export function commissionBaseCents(job: JobFigures, basis: CommissionBasis): number {
  const bases = {
    collected: job.collectedCents,
    invoiced: job.invoicedCents,
    job_profit: job.invoicedCents - job.costCents,
  };
  return isCommissionBasis(basis) ? Math.max(bases[basis], 0) : 0;
}

/** What each member earned on each job; members on commission who share a job split it equally. */
export function calculateCommission(
  jobs: readonly JobFigures[],
  rules: readonly CommissionRule[],
): CommissionLine[] {
  const rulesByMember = new Map(rules.map((rule) => [rule.teamMemberId, rule]));
  return jobs.flatMap((job) => {
    const sharers = job.teamMemberIds.flatMap((id) => rulesByMember.get(id) ?? []);
    return sharers.flatMap(({ teamMemberId, basis, percent }, index): CommissionLine[] => {
      const baseCents = commissionBaseCents(job, basis);
      const shareCount = sharers.length;
      const wholeCents = roundHalfUp((baseCents * percent) / 100);
      // The odd cents go one each to the first sharers.
      const amountCents = Math.floor(wholeCents / shareCount) + (index < wholeCents % shareCount ? 1 : 0);
      const { jobId, jobTitle } = job;
      return amountCents > 0
        ? [{ teamMemberId, jobId, jobTitle, basis, percent, baseCents, shareCount, amountCents }]
        : [];
    });
  });
}

/** One sum per member, the highest first. */
export function summariseCommission(lines: readonly CommissionLine[]): CommissionSummary[] {
  const sum = (own: readonly CommissionLine[], field: 'baseCents' | 'amountCents') =>
    own.reduce((total, line) => total + line[field], 0);
  return [...groupBy(lines, (line) => line.teamMemberId).values()]
    .flatMap((own) =>
      own.slice(0, 1).map(({ teamMemberId, basis, percent }) => ({
        teamMemberId,
        basis,
        percent,
        jobCount: own.length,
        baseCents: sum(own, 'baseCents'),
        amountCents: sum(own, 'amountCents'),
      })),
    )
    .sort((a, b) => b.amountCents - a.amountCents);
}

export interface JobLabour {
  hours: number;
  payType: PayType;
  hourlyRateCents: number | null;
}

/** The cost of hours on a job; `uncosted` tells that hours were worked whose cost is not known. */
export function jobLabourCostCents(labour: JobLabour): { cents: number; uncosted: boolean } {
  const { hours, payType, hourlyRateCents } = labour;
  if (!(hours > 0)) return { cents: 0, uncosted: false };
  if (payType === 'hourly' && hourlyRateCents !== null) {
    return { cents: roundHalfUp(hours * hourlyRateCents), uncosted: false };
  }
  // A salary is not costed per job.
  return { cents: 0, uncosted: payType === 'hourly' || payType === 'salary' };
}
