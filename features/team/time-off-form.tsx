import { useState } from 'react';
import { Text, View } from 'react-native';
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
  useSubmit,
} from '@/ui';
import { type NewTimeOff, useRequestTimeOff } from './time-off';

const BLANK = { isPartDay: false, start: null as string | null, end: null as string | null, reason: '' };
const MORNING = { from: 9 * 60, until: 13 * 60 };

/** Asks for days off, or for a part of one. What was picked stays when the form is closed. */
export function TimeOffForm({ palette }: { palette: Palette }) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const [wish, setWish] = useState({ ...BLANK, ...MORNING });
  const change = (part: Partial<typeof wish>) => setWish((now) => ({ ...now, ...part }));
  const label = t('team.requestTimeOff');
  const request = useSubmit(useRequestTimeOff(), {
    label,
    done: () => ({
      title: t('mobile.team.timeOffRequested'),
      description: t('mobile.team.managerNotified'),
      variant: 'success',
    }),
    leave: () => {
      setOpen(false);
      change(BLANK);
    },
  });
  if (!isOpen)
    return <Button variant="quiet" palette={palette} label={label} onPress={() => setOpen(true)} />;

  const { isPartDay, start, end, from, until, reason } = wish;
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
          change(chosen === 'part' ? { isPartDay: true, end: start } : { isPartDay: false })
        }
      />
      <DateRangePicker palette={palette} start={start} end={end} single={isPartDay} onChange={change} />
      {isPartDay && (
        <>
          <TimeWheel
            palette={palette}
            label={t('team.startTime')}
            value={from}
            onChange={(minutes) => minutes !== null && change({ from: minutes })}
          />
          <TimeWheel
            palette={palette}
            label={t('team.endTime')}
            value={until}
            onChange={(minutes) => minutes !== null && change({ until: minutes })}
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
        value={reason}
        onChangeText={(typed) => change({ reason: typed })}
      />
      <SubmitFooter palette={palette} submit={request} input={input} onCancel={() => setOpen(false)} />
    </View>
  );
}
