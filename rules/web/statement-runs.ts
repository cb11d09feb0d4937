import { startOfWeek, weekdayOfDate } from '../day-keys';
import { type Instant, zonedToday } from '../zoned-time';

export interface StatementSettings {
  enabled: boolean;
  cadence: string;
  dayOfMonth: number;
  /** 0 is Sunday. */
  dayOfWeek: number;
  lastRunPeriod?: string | null;
}

/** "2027-03", or "W" and the Monday of the week. */
export function statementPeriodKey(day: string, cadence: string): string {
  return cadence === 'monthly' ? day.slice(0, 7) : `W${startOfWeek(day)}`;
}

const daysSinceMonday = (weekday: number) => (weekday + 6) % 7;

/** A run that was missed on its day follows on a later one, but never in the next period. */
export function statementRunDecision(
  settings: StatementSettings,
  today: string,
): { due: boolean; periodKey: string } {
  const { enabled, cadence, dayOfMonth, dayOfWeek, lastRunPeriod } = settings;
  const periodKey = statementPeriodKey(today, cadence);
  const isReached =
    cadence === 'monthly'
      ? Number(today.slice(8, 10)) >= dayOfMonth
      : daysSinceMonday(weekdayOfDate(today)) >= daysSinceMonday(dayOfWeek);
  return { due: enabled && lastRunPeriod !== periodKey && isReached, periodKey };
}

/** Recorded when statements are switched on, so that the first run waits for the next period. */
export function initialLastRunPeriod(cadence: string, zone: string, now?: Instant): string {
  return statementPeriodKey(zonedToday(zone, now), cadence);
}
