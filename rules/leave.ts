export interface LeaveWindow {
  /** Day keys, both included. */
  startDate: string;
  endDate: string;
  /** The same clock window on each of the days; whole days unless both are set. */
  startTime: string | null;
  endTime: string | null;
}

/** Minutes of a day: from the first, up to and without the second. */
export interface DaySpan {
  fromMinutes: number;
  toMinutes: number;
}

const CLOCK = /^(\d{1,2}):(\d{2})/;

export function isPartDayLeave(leave: LeaveWindow): boolean {
  return leave.startTime !== null && leave.endTime !== null;
}

export function minutesFromClock(text: string | null | undefined): number | null {
  const [, hours, minutes] = CLOCK.exec(text ?? '') ?? [];
  return hours && minutes ? Number(hours) * 60 + Number(minutes) : null;
}

/** "9:05" as "09:05"; "" when it is no clock time. */
export function clockLabel(text: string | null | undefined): string {
  const [, hours, minutes] = CLOCK.exec(text ?? '') ?? [];
  return hours && minutes ? `${hours.padStart(2, '0')}:${minutes}` : '';
}

/** Whether the leave covers that minute of the day, or any of the day when no minute is asked about. */
export function leaveCoversMoment(leave: LeaveWindow, day: string, minutes: number | null): boolean {
  return leaveApplies(leave, day, (start, end) => minutes === null || (start <= minutes && minutes < end));
}

export function leaveOverlapsSpan(leave: LeaveWindow, day: string, span: DaySpan): boolean {
  return leaveApplies(leave, day, (start, end) => span.fromMinutes < end && start < span.toMinutes);
}

/** Asks the part-day window only on a day of the leave; leave without readable times covers the whole day. */
function leaveApplies(
  leave: LeaveWindow,
  day: string,
  fitsWindow: (start: number, end: number) => boolean,
): boolean {
  if (day < leave.startDate || day > leave.endDate) return false;
  const start = minutesFromClock(leave.startTime);
  const end = minutesFromClock(leave.endTime);
  return start === null || end === null || fitsWindow(start, end);
}

/** The days as the caller writes them, with the clock window of part-day leave. */
export function leaveWindowLabel(leave: LeaveWindow, dateLabel: string): string {
  return isPartDayLeave(leave)
    ? `${dateLabel}, ${clockLabel(leave.startTime)}–${clockLabel(leave.endTime)}`
    : dateLabel;
}
