import { useT } from '@/data/translation';
import type { Translator } from '@/i18n';
import { isUnclearAmount, readPercent, readShare } from '@/rules';
import { forExample, withDecimalMark } from '../numbers';
import { Field, type FieldProps } from './field';

interface AmountFieldProps extends Omit<FieldProps, 'value' | 'keyboardType' | 'inputMode'> {
  value: string;
  /** For quantities and unit prices, which may have up to six decimals. */
  fine?: boolean;
  /** For a share of a hundred, as `readShare` takes it. */
  share?: boolean;
}

/** A typed number, marked while nobody can be sure of it. */
export function AmountField(props: AmountFieldProps) {
  const { value, placeholder, fine = false, share = false, error, ...field } = props;
  const t = useT();
  const problem = share ? shareProblem(value, field.label, t) : amountProblem(value, fine);
  return (
    <Field
      autoComplete="off"
      {...field}
      inputMode="decimal"
      value={withDecimalMark(value)}
      placeholder={placeholder && withDecimalMark(placeholder)}
      error={problem ?? error}
    />
  );
}

const amountProblem = (typed: string, fine: boolean) =>
  isUnclearAmount(typed, { fine }) ? forExample('1250.00') : null;

function shareProblem(typed: string, field: string, t: Translator): string | null {
  if (readShare(typed) !== null) return null;
  const percent = readPercent(typed);
  if (percent === null) return forExample('12.5');
  return percent < 0
    ? t('errors.validation.atLeast', { field, min: 0 })
    : t('errors.validation.atMost', { field, max: 100 });
}
