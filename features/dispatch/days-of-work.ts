import type { JobListItem } from '@/features/jobs/job-list';
import { addDays, groupBy } from '@/rules';
import { dayKey } from '@/ui';

export interface DayOfWork {
  /** The device's day key. */
  day: string;
  jobs: JobListItem[];
}

/**
 * The jobs by the device's days, for so many days from today on. What began earlier and still runs stands under
 * today; today's are in driving order where there is one.
 */
export function daysOfWork(
  jobs: readonly JobListItem[],
  today: string,
  days: number,
  drivingOrder: readonly string[] = [],
): DayOfWork[] {
  const end = addDays(today, days);
  const byDay = groupBy(jobs, (job) => dayFor(job, today));
  return Array.from(byDay, ([day, itsJobs]) => ({
    day,
    jobs: day === today ? applyRouteOrder(itsJobs, drivingOrder) : itsJobs,
  }))
    .filter(({ day }) => today <= day && day < end)
    .sort((a, b) => (a.day < b.day ? -1 : 1));
}

/** Empty for a job without a day. */
function dayFor({ scheduledStart, scheduledEnd }: JobListItem, today: string): string {
  const first = dayOf(scheduledStart);
  return first !== '' && first < today && dayOf(scheduledEnd) >= today ? today : first;
}

export function dayOf(instant: string | null): string {
  const date = new Date(instant ?? '');
  return Number.isNaN(date.getTime()) ? '' : dayKey(date);
}

/** Those of the order first, the others after them as they were. */
function applyRouteOrder<Job extends { id: string }>(jobs: readonly Job[], order: readonly string[]): Job[] {
  const rank = ({ id }: Job) => (order.includes(id) ? order.indexOf(id) : order.length);
  return [...jobs].sort((a, b) => rank(a) - rank(b));
}
