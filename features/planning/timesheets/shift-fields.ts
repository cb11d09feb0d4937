import { type ShiftKind, shiftKindOf, zonedDateOf, zonedMinutesOfDay } from '@/rules';
import { timeLabel } from '@/ui';
import type { Shift, TimesheetEntry } from './timesheet';

/** A shift as its form shows it, on the business's clocks. */
export interface ShiftFields {
  /** A day key. */
  day: string;
  /** Minutes after midnight. */
  start: number;
  /** Null until one is chosen. */
  end: number | null;
  kind: ShiftKind;
  jobId: string | null;
}

export const newShift = (day: string): ShiftFields => ({
  day,
  start: 8 * 60,
  end: 16 * 60,
  kind: 'work',
  jobId: null,
});

/**
 * What runs ends now, unless somebody says otherwise. The form knows one day: of time that has run past midnight it
 * has no end to show, and one must be chosen.
 */
export function shiftFields(entry: TimesheetEntry, zone: string, now: number): ShiftFields {
  const end = entry.clock_out ?? now;
  const day = zonedDateOf(entry.clock_in, zone);
  const start = zonedMinutesOfDay(zone, entry.clock_in);
  return {
    day,
    start,
    end: zonedDateOf(end, zone) === day ? zonedMinutesOfDay(zone, end) : null,
    kind: shiftKindOf(entry),
    jobId: entry.job_id,
  };
}

/** What keeps the shift from being saved. */
export function shiftProblem({ start, end, kind, jobId }: ShiftFields) {
  if (end === null || end <= start) return 'mobile.shift.endAfterStart';
  return kind === 'job' && !jobId ? 'errors.timesheets.jobRequired' : null;
}

/** Null as long as something keeps it from being saved. */
export function shiftInput(teamMemberId: string, fields: ShiftFields): Shift | null {
  const { day, start, end, kind, jobId } = fields;
  if (end === null || shiftProblem(fields)) return null;
  return {
    teamMemberId,
    date: day,
    start: timeLabel(start),
    end: timeLabel(end),
    entryType: kind,
    jobId: kind === 'job' ? jobId : null,
  };
}
