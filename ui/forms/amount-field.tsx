import { useT } from '@/data/translation';
import { isUnclearAmount } from '@/rules';
import { withDecimalMark } from '../numbers';
import { Field, type FieldProps } from './field';

interface AmountFieldProps extends Omit<FieldProps, 'value' | 'keyboardType' | 'inputMode'> {
  value: string;
  /** For quantities and unit prices, which may have up to six decimals. */
  fine?: boolean;
  /** What it says while it is marked. */
  unclear?: string;
}

/** A typed number, marked while nobody can be sure of it. */
export function AmountField({
  value,
  placeholder,
  fine = false,
  unclear,
  error,
  ...field
}: AmountFieldProps) {
  const t = useT();
  return (
    <Field
      autoComplete="off"
      {...field}
      inputMode="decimal"
      value={withDecimalMark(value)}
      placeholder={placeholder && withDecimalMark(placeholder)}
      error={isUnclearAmount(value, { fine }) ? (unclear ?? t('accounting.pay.invalidAmount')) : error}
    />
  );
}
