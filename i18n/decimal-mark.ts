import { DEFAULT_LANGUAGE, isSupportedLanguage } from './languages';

const marks = new Map<string, string>([[DEFAULT_LANGUAGE, '.']]);

/** What the language writes before decimals. */
export function decimalMark(code?: string | null): string {
  const language = isSupportedLanguage(code) ? code : DEFAULT_LANGUAGE;
  const mark = marks.get(language) ?? new Intl.NumberFormat(language).format(1.5).charAt(1);
  marks.set(language, mark);
  return mark;
}

/** A number as the language writes it, with its thousands together. */
export const numberText = (code: string | null | undefined, value: number): string =>
  String(value).replace('.', decimalMark(code));
