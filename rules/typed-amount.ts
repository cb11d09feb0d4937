const MONEY = /^[-−]?(\d{1,12}([.,]\d{0,2})?|[.,]\d{1,2})$/;
const FINE = /^[-−]?(\d{1,12}([.,]\d{0,6})?|[.,]\d{1,6})$/;

/** "1,250" is a thousand and more to one and a little over one to another. */
const MAYBE_THOUSANDS = /^[-−]?[1-9]\d{0,2}[.,]\d{3}$/;

interface Reading {
  /** Up to six decimals, for quantities and unit prices: a screw costs 0.035. */
  fine?: boolean;
}

/** The number that somebody typed, with a comma or a point before its decimals; null when nobody can be sure of it. */
export function readAmount(text: string, { fine = false }: Reading = {}): number | null {
  const typed = text.trim();
  if (!(fine ? FINE : MONEY).test(typed) || MAYBE_THOUSANDS.test(typed)) return null;
  return Number(typed.replace(',', '.').replace('−', '-')) + 0;
}

const PERCENT = /^[-−]?(\d{1,3}([.,]\d*)?|[.,]\d+)$/;

/** A typed share of a hundred. A third of a job is 33.333 per cent: here three decimals are no thousands. */
export const readPercent = (text: string): number | null =>
  PERCENT.test(text.trim()) ? Number(text.trim().replace(',', '.').replace('−', '-')) : null;

/** A typed share of a hundred from none to all; null when it is none of these. Nothing typed is none. */
export function readShare(text: string): number | null {
  const percent = text.trim() === '' ? 0 : readPercent(text);
  return percent !== null && percent >= 0 && percent <= 100 ? percent : null;
}

/** What may still become a number. */
const BEGUN = /^[-−]?[.,]?$/;

/** Whether something is typed that can't be read: it is marked, and nothing is sent. */
export const isUnclearAmount = (text: string, reading?: Reading): boolean =>
  !BEGUN.test(text.trim()) && readAmount(text, reading) === null;

/** A quantity or unit price as it stands in a field, so that `readAmount` gives the same number again. */
export function amountText(amount: number): string {
  const text = String(roundQuantity(amount));
  return MAYBE_THOUSANDS.test(text) ? `${text}0` : text;
}

/** Takes away what sums of decimal numbers leave behind: 0.1 + 0.2 is 0.3. */
export const roundQuantity = (quantity: number): number => Math.round(quantity * 1e6) / 1e6 + 0;
