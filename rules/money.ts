import { buildOnce } from './build-once';
import { formattingLocale } from './formatting-locale';

/** The nearest whole number, halves up: -2.5 gives -2. Never a negative zero, which would show as "-0". */
export function roundHalfUp(value: number): number {
  return Math.round(value) + 0;
}

/** An amount in major units as whole cents. */
export function toCents(amount: number): number {
  return roundHalfUp(amount * 100);
}

/** An amount in major units, rounded to the cent. */
export function roundToCent(amount: number): number {
  return toCents(amount) / 100;
}

const currencyFormat = buildOnce(
  (currency: string, locale: string) => new Intl.NumberFormat(locale, { style: 'currency', currency }),
);

export function formatCurrency(amountCents: number, currency = 'USD', language?: string | null): string {
  return currencyFormat(currency, formattingLocale(language)).format(amountCents / 100);
}
