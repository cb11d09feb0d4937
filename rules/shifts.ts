import { roundHalfUp } from './money';

export const SHIFT_KINDS = ['work', 'job', 'break', 'travel'] as const;

export type ShiftKind = (typeof SHIFT_KINDS)[number];

export interface ClockedShift {
  /** "HH:MM", 24-hour. */
  start_time: string;
  end_time: string;
  break_minutes: number;
}

/** A time entry never stores "job": that is work on a job. */
export function shiftKindOf(entry: { entry_type?: string | null; job_id?: string | null }): ShiftKind {
  if (entry.entry_type === 'break' || entry.entry_type === 'travel') return entry.entry_type;
  return entry.job_id ? 'job' : 'work';
}

export function timeToMinutes(text: string): number {
  const [hours, minutes] = text.split(':');
  return Number(hours) * 60 + Number(minutes);
}

/** Worked minutes; a shift that ends before it starts has none. */
export function entryMinutes(shift: ClockedShift): number {
  const length = timeToMinutes(shift.end_time) - timeToMinutes(shift.start_time);
  return Math.max(length - shift.break_minutes, 0);
}

export function totalShiftMinutes(shifts: readonly ClockedShift[]): number {
  return shifts.reduce((total, shift) => total + entryMinutes(shift), 0);
}

export function minutesToHours(minutes: number): number {
  return minutes / 60;
}

export function payForMinutes(minutes: number, hourlyRate: number | null): number | null {
  return hourlyRate === null ? null : roundHalfUp(minutesToHours(minutes) * hourlyRate);
}

/** "45m", "1h" or "1h 30m", in every language alike. */
export function formatMinutes(minutes: number): string {
  const hours = Math.floor(minutes / 60);
  const rest = minutes % 60;
  if (hours === 0) return `${rest}m`;
  return rest === 0 ? `${hours}h` : `${hours}h ${rest}m`;
}
