import { useState } from 'react';
import { useT } from '@/data/translation';
import { fromDateTimeLocalValue, zonedMinutesOfDay, zonedToday } from '@/rules';
import { DayField, type Palette, type Sender, TimeWheel, timeLabel, useEdits, useSubmit } from '@/ui';

/** Hours that somebody adds by hand. */
export interface Times {
  /** A day key, on the business's clocks like the minutes after midnight. */
  day: string;
  start: number;
  /** Null while the time is to run on. */
  end: number | null;
}

const timesOfNow = (zone: string): Times => ({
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

const NOTHING = { entry: null };

/** A form for hours, with what else is chosen for them. What was chosen outlives its closing and the page. */
export function useTimesForm<Input extends ReturnType<typeof timesToSend>, Choice extends object>(
  write: Sender<Input, unknown>,
  zone: string,
  choice: Choice,
) {
  type Entry = Choice & { times: Times };
  const t = useT();
  const [openedAt, setOpenedAt] = useState<Times | null>(null);
  const [last, setLast] = useState<Entry | null>(null);
  const close = () => setOpenedAt(null);
  const submit = useSubmit(write, {
    label: t('jobs.timeTracking.manualEntry.add'),
    leave: close,
    done: (_answer, { clockInLocal, clockOutLocal }) => {
      const [from, to] = [clockInLocal.slice(11), clockOutLocal?.slice(11)];
      return {
        title: t('mobile.member.entryAdded'),
        description: to ? `${from} – ${to}` : t('mobile.member.entryStillRunning', { start: from }),
        variant: 'success',
      };
    },
  });
  const { fields, edit } = useEdits<{ entry: Entry | null }>(NOTHING, submit);
  const entry = fields.entry ?? last ?? { ...choice, times: openedAt ?? timesOfNow(zone) };
  const change = (chosen: Partial<Entry>) => edit({ entry: { ...entry, ...chosen } });
  function send(input: Input) {
    // Also a time that nobody has touched stays as it was pressed.
    change({});
    setLast({ ...entry, times: { ...entry.times, end: null } });
    submit.send(input);
  }
  return {
    isOpen: openedAt !== null,
    open: () => setOpenedAt(timesOfNow(zone)),
    close,
    entry,
    change,
    submit: { ...submit, send },
  };
}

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
