import { useT } from '@/data/translation';
import { readAmount } from '@/rules/typed-amount';
import { Field, type FieldProps } from './field';

interface AmountFieldProps extends Omit<FieldProps, 'value' | 'keyboardType' | 'inputMode'> {
  value: string;
  /** For quantities and unit prices, which may have up to six decimals. */
  fine?: boolean;
}

/** What may still become a number. */
const BEGUN = /^\s*[-−]?[.,]?\s*$/;

/** A typed number, marked while `readAmount` can't be sure of it. */
export function AmountField({ value, fine = false, error, ...field }: AmountFieldProps) {
  const t = useT();
  const isUnclear = !BEGUN.test(value) && readAmount(value, { fine }) === null;
  return (
    <Field
      autoComplete="off"
      {...field}
      inputMode="decimal"
      value={value}
      error={isUnclear ? t('accounting.pay.invalidAmount') : error}
    />
  );
}
