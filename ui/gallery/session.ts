import { setTranslationLanguage } from '@/i18n';
import { settings } from './settings';

setTranslationLanguage(settings.language);

const session = {
  language: settings.language,
  brand: { accentHex: settings.accent, backgroundHex: settings.surface },
};

export const useSession = () => session;
