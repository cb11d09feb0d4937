import { loadDictionary, setTranslationLanguage } from '@/i18n';
import { settings } from './settings';

await loadDictionary(settings.language);
setTranslationLanguage(settings.language);

const session = {
  language: settings.language,
  brand: { accentHex: settings.accent, backgroundHex: settings.surface },
};

export const useSession = () => session;
