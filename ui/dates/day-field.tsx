import { useState } from 'react';
import { ScrollView, Text } from 'react-native';
import { useT } from '@/data/translation';
import { addDays } from '@/rules';
import { FieldButton } from '../forms/field-button';
import { Sheet } from '../sheet';
import { type Palette, type } from '../theme/theme';
import { DateRangePicker } from './date-range-picker';
import { formatDay } from './dates';
import { useToday } from './today';

interface DayFieldProps {
  label?: string;
  palette: Palette;
  /** A calendar day, "YYYY-MM-DD". */
  value: string;
  onChange: (day: string) => void;
}

export function DayField({ label: ownLabel, palette, value, onChange }: DayFieldProps) {
  const t = useT();
  const [open, setOpen] = useState(false);
  const label = ownLabel ?? t('mobile.shift.whichDay');
  const date = formatDay(value);
  const today = useToday();
  let text = date;
  if (value === today) text = t('mobile.timeFields.todayDay', { date });
  else if (value === addDays(today, -1)) text = t('mobile.timeFields.yesterdayDay', { date });
  return (
    <>
      <FieldButton
        palette={palette}
        label={label}
        text={text}
        end={
          <Text style={[type.body, { color: palette.mutedForeground }]}>{t('mobile.member.changeRule')}</Text>
        }
        spoken={t('mobile.select.changeA11y', { label, value: date })}
        onPress={() => setOpen(true)}
      />
      <Sheet visible={open} palette={palette} label={label} onClose={() => setOpen(false)}>
        {/* Six weeks in large letters are taller than the sheet of a small phone. */}
        <ScrollView style={{ flexGrow: 0 }}>
          <DateRangePicker
            palette={palette}
            start={value}
            end={value}
            single
            onChange={({ start }) => {
              onChange(start);
              setOpen(false);
            }}
          />
        </ScrollView>
      </Sheet>
    </>
  );
}
