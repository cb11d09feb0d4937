import { useT } from '@/data/translation';
import { currentLanguage, decimalMark } from '@/i18n';
import { readAmount } from '@/rules';
import { AmountField, type FieldProps } from '@/ui';

/** Where a point stands before decimals, a comma here is more likely a slip than a number. */
const hasWrongMark = (text: string) => text.includes(',') && decimalMark(currentLanguage()) === '.';

/** What is booked on a job; null when it can't be read. Nothing typed is 0. */
export function readPlainNumber(text: string): number | null {
  if (text.trim() === '') return 0;
  return hasWrongMark(text) ? null : readAmount(text, { fine: true });
}

/** A quantity or a price of what is booked; a tap chooses all of it, to be typed over. */
export function PlainNumberField({ value, ...field }: FieldProps & { value: string }) {
  const t = useT();
  return (
    <AmountField
      fine
      selectTextOnFocus
      {...field}
      value={value}
      error={hasWrongMark(value) ? t('accounting.pay.invalidAmount') : null}
    />
  );
}
