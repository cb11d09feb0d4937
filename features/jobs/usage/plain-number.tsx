import { readAmount } from '@/rules';
import { AmountField, type FieldProps, forExample, hasWrongMark } from '@/ui';

/** What is booked on a job; null when it can't be read. Nothing typed is 0. */
export function readPlainNumber(text: string): number | null {
  if (text.trim() === '') return 0;
  return hasWrongMark(text) ? null : readAmount(text, { fine: true });
}

/** A quantity or a price of what is booked; a tap chooses all of it, to be typed over. */
export function PlainNumberField({ value, ...field }: FieldProps & { value: string }) {
  return (
    <AmountField
      fine
      selectTextOnFocus
      {...field}
      value={value}
      error={hasWrongMark(value) ? forExample('1250.00') : null}
    />
  );
}
