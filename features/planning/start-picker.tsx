import { useState } from 'react';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { Button, DateRangePicker, formatDate, type Palette, TimeWheel, timeLabel, type } from '@/ui';

/** When new work begins, by the business's clocks. */
export interface Start {
  /** A day key; null while the work is on no day. */
  day: string | null;
  /** Counted from midnight; without them the work is on no day either. */
  minutes: number | null;
}

export const UNPLANNED: Start = { day: null, minutes: null };

const NINE = 9 * 60;

interface StartPickerProps {
  palette: Palette;
  start: Start;
  /** Says that it can stay unplanned. */
  hint: string;
  onChange: (start: Start) => void;
}

/** Asks for the day and the time of work that may just as well be planned later. */
export function StartPicker({ palette, start, hint, onChange }: StartPickerProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const { day, minutes } = start;
  const isPlanned = day !== null && minutes !== null;
  const openLabel = day ? 'mobile.expense.changeDay' : 'mobile.emailJob.giveItADay';
  return (
    <>
      <Text aria-live="polite" style={[type.heading, { color: palette.foreground }]}>
        {isPlanned
          ? t('mobile.jobList.dayAndTime', {
              day: formatDate(day, { weekday: 'short', year: 'never' }),
              time: timeLabel(minutes),
            })
          : t('mobile.emailJob.notScheduled')}
      </Text>
      {!isPlanned && <Text style={[type.caption, { color: palette.mutedForeground }]}>{hint}</Text>}
      <Button
        variant="quiet"
        palette={palette}
        label={t(isOpen ? 'common.import.done' : openLabel)}
        onPress={() => setOpen(!isOpen)}
      />
      {day !== null && !isOpen && (
        <Button
          variant="quiet"
          palette={palette}
          label={t('mobile.emailJob.leaveUnscheduled')}
          onPress={() => onChange(UNPLANNED)}
        />
      )}
      {isOpen && (
        <DateRangePicker
          palette={palette}
          start={day}
          end={day}
          single
          onChange={(chosen) => onChange({ day: chosen.start, minutes: minutes ?? NINE })}
        />
      )}
      {day !== null && (
        <TimeWheel
          palette={palette}
          label={t('mobile.emailJob.at')}
          value={minutes}
          allowNone={t('mobile.emailJob.noTime')}
          onChange={(chosen) => onChange({ day, minutes: chosen })}
        />
      )}
    </>
  );
}
