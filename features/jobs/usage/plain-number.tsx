import { useT } from '@/data/translation';
import { readAmount } from '@/rules';
import { AmountField, type FieldProps } from '@/ui';

/** What is booked on a job is typed with a point; null when it isn't, or can't be read. Nothing typed is 0. */
export function readPlainNumber(text: string): number | null {
  if (text.trim() === '') return 0;
  return text.includes(',') ? null : readAmount(text, { fine: true });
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
      error={value.includes(',') ? t('accounting.pay.invalidAmount') : null}
    />
  );
}
