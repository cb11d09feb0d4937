import { minutesFromClock, type WorkingHoursRow } from '@/rules';

export const WEEKDAYS = [0, 1, 2, 3, 4, 5, 6] as const;
export type Weekday = (typeof WEEKDAYS)[number];

export interface DayHours {
  isOpen: boolean;
  openTime: string;
  closeTime: string;
}

/** Each day is a field of its own: two people may change different days. */
type Week = Record<Weekday, DayHours>;

export const USUAL_DAY = { openTime: '09:00', closeTime: '17:00' };
/** Minutes after midnight, for the wheels. */
export const minutesAt = (time: string, otherwise: string) =>
  minutesFromClock(time) ?? minutesFromClock(otherwise);

/** All seven days; one that is not stored is a day off. */
export function weekOf(stored: readonly WorkingHoursRow[]): Week {
  const days = WEEKDAYS.map((day) => {
    const row = stored.findLast((each) => each.day === day);
    const hours: DayHours = {
      isOpen: row?.isOpen ?? false,
      openTime: row?.openTime ?? USUAL_DAY.openTime,
      closeTime: row?.closeTime ?? USUAL_DAY.closeTime,
    };
    return [day, hours] as const;
  });
  return Object.fromEntries(days) as Week;
}

/** Gives every other working day the hours of this one; days off stay off, and keep theirs. */
export function copyToRest(week: Week, from: Weekday): Partial<Week> {
  const { openTime, closeTime } = week[from];
  const others = WEEKDAYS.filter((day) => day !== from && week[day].isOpen);
  return Object.fromEntries(others.map((day) => [day, { isOpen: true, openTime, closeTime }]));
}

/** When a working day begins and ends. */
export const hoursText = ({ openTime, closeTime }: Pick<WorkingHoursRow, 'openTime' | 'closeTime'>) =>
  `${openTime ?? ''} – ${closeTime ?? ''}`;
