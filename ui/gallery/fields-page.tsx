import { useState } from 'react';
import {
  AmountField,
  Button,
  Card,
  Chips,
  COUNTRY_OPTIONS,
  type DateRange,
  DateRangePicker,
  DayField,
  dayKey,
  ErrorText,
  FormScreen,
  lastHalfHour,
  MonthGrid,
  MultiSelect,
  type Palette,
  Segmented,
  Select,
  SwitchRow,
  TimeWheel,
} from '@/ui';
import { say } from './words';

const trades = ['Gas', 'Oil', 'Heat pump', 'Solar'].map((label) => ({ value: label, label }));
const kinds = [
  { key: 'work', label: say('Work', 'Arbeitszeit') },
  { key: 'travel', label: say('Travel', 'Anfahrt und Rückfahrt') },
  { key: 'break', label: say('Break', 'Pause') },
  { key: 'training', label: say('Training', 'Weiterbildungsveranstaltung') },
];
const jobCounts = { '2026-02-02': 1, '2026-02-03': 2, '2026-02-10': 4, '2026-02-18': 3, '2026-02-27': 1 };

export function FieldsPage({ palette }: { palette: Palette }) {
  const [price, setPrice] = useState('1,250');
  const [quantity, setQuantity] = useState('0,035');
  const [country, setCountry] = useState<string | null>(null);
  const [skills, setSkills] = useState(['Gas', 'Solar']);
  const [unit, setUnit] = useState('day');
  const [kind, setKind] = useState('work');
  const [counted, setCounted] = useState(false);
  const [day, setDay] = useState(dayKey(new Date()));
  const [time, setTime] = useState<number | null>(lastHalfHour());
  const [range, setRange] = useState<DateRange>({ start: '2026-02-10', end: '2026-02-18' });
  const [month, setMonth] = useState<string | null>('2026-02-18');
  return (
    <FormScreen
      palette={palette}
      footer={
        <>
          <ErrorText palette={palette} message={say('Choose a country', 'Wählen Sie ein Land')} />
          <Button
            palette={palette}
            label={say('Save time', 'Arbeitszeit speichern')}
            onPress={() => undefined}
          />
        </>
      }
    >
      <AmountField palette={palette} label={say('Price', 'Preis')} value={price} onChangeText={setPrice} />
      <AmountField
        fine
        palette={palette}
        label={say('Quantity', 'Menge')}
        value={quantity}
        onChangeText={setQuantity}
      />
      <Select
        palette={palette}
        label={say('Country', 'Land')}
        options={COUNTRY_OPTIONS}
        value={country}
        onChange={setCountry}
        hint={say('Where the building stands', 'Wo das Gebäude steht')}
      />
      <Select
        palette={palette}
        label={say('Trade', 'Gewerk')}
        options={[]}
        value={null}
        onChange={setCountry}
      />
      <MultiSelect
        palette={palette}
        label={say('Skills', 'Befähigungen')}
        options={trades}
        values={skills}
        onChange={setSkills}
      />
      <Segmented
        palette={palette}
        value={unit}
        onChange={setUnit}
        options={[
          { value: 'day', label: say('Day', 'Tag') },
          { value: 'week', label: say('Week', 'Woche') },
          { value: 'month', label: say('Month', 'Kalendermonat') },
        ]}
      />
      <Chips
        palette={palette}
        label={say('Kind of time', 'Art der Zeit')}
        options={kinds}
        value={kind}
        onChange={setKind}
      />
      <SwitchRow
        palette={palette}
        label={say('Travel counts', 'Anfahrtszeit berücksichtigen')}
        hint={say('Adds the drive to the hours', 'Zählt die Fahrt zur Arbeitszeit')}
        value={counted}
        onChange={setCounted}
      />
      <SwitchRow
        palette={palette}
        label={say('Not yours to change', 'Nicht änderbar')}
        value
        disabled
        onChange={setCounted}
      />
      <DayField palette={palette} value={day} onChange={setDay} />
      <Card palette={palette}>
        <TimeWheel
          palette={palette}
          label={say('Start', 'Beginn')}
          value={time}
          onChange={setTime}
          allowNone={say('No set time', 'Keine feste Uhrzeit')}
        />
      </Card>
      <Card palette={palette}>
        <DateRangePicker palette={palette} {...range} onChange={setRange} />
      </Card>
      <Card palette={palette} title={say('Busy days', 'Ausgelastete Tage')}>
        <MonthGrid
          palette={palette}
          monthStart="2026-02-01"
          counts={jobCounts}
          selected={month}
          onSelectDay={setMonth}
        />
      </Card>
    </FormScreen>
  );
}
