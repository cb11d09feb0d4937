import { buildOnce } from './build-once';

const DEFAULT_LOCALE = 'en-US';

/** The locale in which a business of this language reads its money and dates. */
export function formattingLocale(language?: string | null): string {
  const tag = language?.trim().toLowerCase();
  return !tag || tag === 'en' ? DEFAULT_LOCALE : supportedLocale(tag);
}

const supportedLocale = buildOnce((tag: string) => {
  try {
    return Intl.NumberFormat.supportedLocalesOf(tag).length > 0 ? tag : DEFAULT_LOCALE;
  } catch {
    return DEFAULT_LOCALE;
  }
});
