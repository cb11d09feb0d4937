import { useState } from 'react';
import { Text, View } from 'react-native';
import { useFormDraft } from '@/data/sending/use-draft';
import { useT } from '@/data/translation';
import {
  Button,
  DateRangePicker,
  ErrorText,
  Field,
  type Palette,
  Segmented,
  SubmitFooter,
  spacing,
  TimeWheel,
  timeLabel,
  type,
  useEdits,
  useSubmit,
} from '@/ui';
import { type NewTimeOff, useRequestTimeOff } from './time-off';

interface Days {
  start: string | null;
  end: string | null;
}

const NO_DAYS: Days = { start: null, end: null };
const MORNING = { from: 9 * 60, until: 13 * 60 };
const NOTHING_YET = {
  isPartDay: false,
  days: NO_DAYS,
  /** Null for those of the last request. */
  times: null as typeof MORNING | null,
  reason: '',
};

/** Asks for days off, or for a part of one. What was picked stays when the form is closed, and opens it next time. */
export function TimeOffForm({ palette }: { palette: Palette }) {
  const t = useT();
  const write = useRequestTimeOff();
  const { wasLeft } = useFormDraft(write.place);
  const [isOpen, setOpen] = useState(wasLeft);
  const [lastTimes, setLastTimes] = useState(MORNING);
  const label = t('team.requestTimeOff');
  const request = useSubmit(write, {
    label,
    done: () => ({
      title: t('mobile.team.timeOffRequested'),
      description: t('mobile.team.managerNotified'),
      variant: 'success',
    }),
    leave: () => setOpen(false),
  });
  const { fields, edit, text } = useEdits(NOTHING_YET, request, { days: ({ start }) => start });
  if (!isOpen)
    return <Button variant="quiet" palette={palette} label={label} onPress={() => setOpen(true)} />;

  const { isPartDay, days, times, reason } = fields;
  const { start, end } = days;
  const { from, until } = times ?? lastTimes;
  const changeTimes = (changed: typeof MORNING) => {
    setLastTimes(changed);
    edit({ times: changed });
  };
  const endsTooEarly = isPartDay && until <= from;
  const input: NewTimeOff | null =
    start && !endsTooEarly
      ? {
          startDate: start,
          endDate: isPartDay ? start : (end ?? start),
          startTime: isPartDay ? timeLabel(from) : null,
          endTime: isPartDay ? timeLabel(until) : null,
          reason: reason.trim() || null,
        }
      : null;
  return (
    <View style={{ gap: spacing.lg }}>
      <Segmented
        palette={palette}
        value={isPartDay ? 'part' : 'all'}
        options={[
          { value: 'all', label: t('mobile.team.allDay') },
          { value: 'part', label: t('mobile.team.partOfADay') },
        ]}
        onChange={(chosen) =>
          edit(chosen === 'part' ? { isPartDay: true, days: { start, end: start } } : { isPartDay: false })
        }
      />
      <DateRangePicker
        palette={palette}
        start={start}
        end={end}
        single={isPartDay}
        onChange={(picked) => edit({ days: picked })}
      />
      {isPartDay && (
        <>
          <TimeWheel
            palette={palette}
            label={t('team.startTime')}
            value={from}
            onChange={(minutes) => minutes !== null && changeTimes({ from: minutes, until })}
          />
          <TimeWheel
            palette={palette}
            label={t('team.endTime')}
            value={until}
            onChange={(minutes) => minutes !== null && changeTimes({ from, until: minutes })}
          />
          <ErrorText palette={palette} message={endsTooEarly ? t('mobile.team.endAfterStart') : null} />
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.team.hoursOnBusinessClock')}
          </Text>
        </>
      )}
      <Field
        palette={palette}
        label={t('team.reason')}
        placeholder={t('team.reasonPlaceholder')}
        multiline
        {...text('reason')}
      />
      <SubmitFooter palette={palette} submit={request} input={input} onCancel={() => setOpen(false)} />
    </View>
  );
}
