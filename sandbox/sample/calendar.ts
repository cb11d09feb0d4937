import { addDays, fromDateTimeLocalValue, timeToMinutes, toMs, weekdayOfDate, zonedToday } from '@/rules';

/** Days and moments around today on a business's clocks. */
export interface Calendar {
  today: string;
  zone: string;
  day(daysFromToday: number): string;
  /** Today is number 0 and always a working day, whichever weekday the sandbox is started on. */
  workday(number: number): string;
  /** The moment at which the clocks of that day show the time: "HH:MM", or minutes since midnight. */
  at(day: string, time: string | number): string;
  ago(minutes: number): string;
  /** What is recorded can't lie ahead: a moment still to come becomes a few minutes ago. */
  past(moment: string, minutesAgo?: number): string;
}

export function makeCalendar(zone: string, now = Date.now()): Calendar {
  const today = zonedToday(zone, now);
  const noons = new Map<string, number>();
  const instant = (ms: number) => new Date(ms).toISOString();

  // Asking for the zone's clocks is slow, and they never change between morning and night.
  const noonOf = (day: string) => {
    const noon = noons.get(day) ?? toMs(fromDateTimeLocalValue(`${day}T12:00`, zone) ?? day);
    noons.set(day, noon);
    return noon;
  };
  const ago = (minutes: number) => instant(now - minutes * 60_000);

  return {
    today,
    zone,
    day: (daysFromToday) => addDays(today, daysFromToday),
    workday(number) {
      let day = today;
      for (let left = Math.abs(number); left > 0; ) {
        day = addDays(day, Math.sign(number));
        if (!isWeekend(day)) left -= 1;
      }
      return day;
    },
    at(day, time) {
      const minutes = typeof time === 'number' ? time : timeToMinutes(time);
      return instant(noonOf(day) + (minutes - 720) * 60_000);
    },
    ago,
    past: (moment, minutesAgo = 5) => (toMs(moment) < now ? moment : ago(minutesAgo)),
  };
}

function isWeekend(day: string): boolean {
  return weekdayOfDate(day) % 6 === 0;
}
