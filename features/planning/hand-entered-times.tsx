import { useT } from '@/data/translation';
import { fromDateTimeLocalValue, zonedMinutesOfDay, zonedToday } from '@/rules';
import { DayField, type Palette, TimeWheel, timeLabel } from '@/ui';

/** Hours that somebody adds by hand. */
export interface Times {
  /** A day key, on the business's clocks like the minutes after midnight. */
  day: string;
  start: number;
  /** Null while the time is to run on. */
  end: number | null;
}

export const timesOfNow = (zone: string): Times => ({
  day: zonedToday(zone),
  start: Math.floor(zonedMinutesOfDay(zone) / 30) * 30,
  end: null,
});

/** What is wrong with the times; null when they can be added. */
export function timesProblem(
  { day, start, end }: Times,
  zone: string,
  entries: readonly { clockIn: string; clockOut: string | null }[],
  now = Date.now(),
): 'mobile.member.finishAfterStart' | 'errors.timesheets.dateStartAndEnd' | null {
  if (end !== null) return end > start ? null : 'mobile.member.finishAfterStart';
  // What runs on has begun today, and the member has begun nothing else since.
  const begins = fromDateTimeLocalValue(`${day}T${timeLabel(start)}`, zone) ?? '';
  const isOver = entries.some(
    ({ clockIn, clockOut }) => !clockOut && Date.parse(clockIn) > Date.parse(begins),
  );
  const canRunOn = day === zonedToday(zone, now) && Date.parse(begins) <= now && !isOver;
  return canRunOn ? null : 'errors.timesheets.dateStartAndEnd';
}

/** As the service takes them: wall times of the business. */
export const timesToSend = ({ day, start, end }: Times) => ({
  clockInLocal: `${day}T${timeLabel(start)}`,
  ...(end !== null && { clockOutLocal: `${day}T${timeLabel(end)}` }),
});

interface TimesFieldsProps {
  palette: Palette;
  times: Times;
  /** What the end says while the time is to run on. */
  runsOn: string;
  onChange: (times: Times) => void;
}

export function TimesFields({ palette, times, runsOn, onChange }: TimesFieldsProps) {
  const t = useT();
  const { day, start, end } = times;
  return (
    <>
      <DayField palette={palette} value={day} onChange={(chosen) => onChange({ ...times, day: chosen })} />
      <TimeWheel
        palette={palette}
        label={t('jobs.timeTracking.manualEntry.start')}
        value={start}
        onChange={(minutes) => minutes !== null && onChange({ ...times, start: minutes })}
      />
      <TimeWheel
        palette={palette}
        label={t('jobs.timeTracking.manualEntry.end')}
        value={end}
        allowNone={runsOn}
        onChange={(minutes) => onChange({ ...times, end: minutes })}
      />
    </>
  );
}
