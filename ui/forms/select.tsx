import { useState } from 'react';
import { useT } from '@/data/translation';
import { Icon } from '../icon';
import type { Palette } from '../theme/theme';
import { FieldButton } from './field-button';
import { OptionSheet, type SelectOption } from './option-sheet';

/** More options than this are easier to search than to scroll. */
const SEARCH_FROM = 8;

interface ChoiceProps {
  label: string;
  options: readonly SelectOption[];
  palette: Palette;
  placeholder?: string;
  hint?: string;
  searchPlaceholder?: string;
  /** Without it, long lists have a search box. */
  searchable?: boolean;
}

interface SelectProps extends ChoiceProps {
  value: string | null;
  onChange: (value: string) => void;
}

export function Select({ value, onChange, ...field }: SelectProps) {
  const { label, options, placeholder } = field;
  const t = useT();
  const chosen = options.find((option) => option.value === value);
  return (
    <ChoiceField
      {...field}
      value={value}
      text={chosen?.label ?? placeholder ?? t('mobile.deleteAccount.chooseOne')}
      chosen={chosen !== undefined}
      spoken={
        chosen
          ? t('mobile.select.changeA11y', { label, value: chosen.label })
          : t('mobile.select.chooseA11y', { label })
      }
      onChange={onChange}
    />
  );
}

interface MultiSelectProps extends ChoiceProps {
  values: readonly string[];
  onChange: (values: string[]) => void;
}

export function MultiSelect({ values, onChange, ...field }: MultiSelectProps) {
  const { label, options, placeholder } = field;
  const t = useT();
  const chosen = options.filter((option) => values.includes(option.value));
  const [first, second] = chosen;
  const summary = second
    ? t('mobile.select.chosenCount', { count: chosen.length })
    : (first?.label ?? placeholder ?? t('accounting.expenses.none'));
  return (
    <ChoiceField
      {...field}
      value={null}
      selectedValues={values}
      text={summary}
      chosen={first !== undefined}
      spoken={t('mobile.select.changeA11y', { label, value: summary })}
      onChange={(value) =>
        onChange(values.includes(value) ? values.filter((each) => each !== value) : [...values, value])
      }
    />
  );
}

interface ChoiceFieldProps extends ChoiceProps {
  value: string | null;
  selectedValues?: readonly string[];
  text: string;
  chosen: boolean;
  spoken: string;
  onChange: (value: string) => void;
}

function ChoiceField(props: ChoiceFieldProps) {
  const { palette, label, options, hint, text, chosen, spoken } = props;
  const t = useT();
  const [open, setOpen] = useState(false);
  const empty = options.length === 0;
  return (
    <>
      <FieldButton
        palette={palette}
        label={label}
        hint={hint}
        text={empty ? t('mobile.select.nothingToChoose') : text}
        placeholder={!chosen}
        end={<Icon name="chevron-down" size={20} color={palette.mutedForeground} />}
        spoken={spoken}
        disabled={empty}
        onPress={() => setOpen(true)}
      />
      <OptionSheet
        visible={open}
        label={label}
        palette={palette}
        options={options}
        value={props.value}
        selectedValues={props.selectedValues}
        searchable={props.searchable ?? options.length > SEARCH_FROM}
        searchPlaceholder={props.searchPlaceholder}
        onChange={props.onChange}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
