import { useMemo } from 'react';
import { makeTranslate, type Translator } from '@/i18n';
import { useSession } from './session';

export { currentLanguage, makeTranslate, say, setTranslationLanguage, translateNow } from '@/i18n';

/** Words in the business's language; the same function until the language changes. */
export function useT(): Translator {
  const { language } = useSession();
  return useMemo(() => makeTranslate(language), [language]);
}
