import { inEnglish } from '@/data/translation';
import { currentLanguage, decimalMark, translateNow } from '@/i18n';
import { formatCurrency as formatCurrencyIn } from '@/rules';

/** Money as the app's language writes it. */
export const formatCurrency = (cents: number, currency?: string): string =>
  formatCurrencyIn(cents, currency, currentLanguage());

/** "2,5" in German. Thousands stay together, as in a quantity that somebody types. */
export const formatNumber = (value: number | string, decimals?: number): string =>
  withDecimalMark(decimals === undefined ? String(value) : Number(value).toFixed(decimals));

/** A written number, such as one in a field, with the language's own mark before its decimals. */
export const withDecimalMark = (text: string): string => text.replace('.', decimalMark(currentLanguage()));

/** "e.g. 1250.00": how a number is to be typed. Every language has the words, with the number of another field. */
export const forExample = (figures: string): string =>
  translateNow('settings.notifications.lateStartPlaceholder').replace('30', withDecimalMark(figures));

/** Where a point stands before decimals, a comma is more likely a slip than a number. */
export const hasWrongMark = (typed: string): boolean =>
  typed.includes(',') && decimalMark(currentLanguage()) === '.';

/** "19 %" in German, "19%" in English. */
export const formatPercent = (percent: number): string =>
  translateNow('maintenancePlans.discountPercent', { percent });

/** "1,5 Std." in German, "1.5h" in English. */
export function formatHours(hours: number): string {
  const count = formatNumber(hours, 1);
  return inEnglish(`${count}h`, translateNow('mobile.duration.hours', { count }));
}
