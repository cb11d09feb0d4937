import { useMemo } from 'react';
import { currentLanguage, makeTranslate, type Translator } from '@/i18n';
import { useSession } from './session';

/** A sentence that no catalogue holds. Other languages get what their own texts can say in its place. */
export const inEnglish = (sentence: string, elsewhere: string): string =>
  (currentLanguage() ?? 'en').startsWith('en') ? sentence : elsewhere;

/** Words in the business's language; the same function until the language changes. */
export function useT(): Translator {
  const { language } = useSession();
  return useMemo(() => makeTranslate(language), [language]);
}
