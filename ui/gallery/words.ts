import { settings } from './settings';

/** Sample words: German ones are long enough to show where a line breaks or ends too early. */
export const say = (english: string, german: string): string =>
  settings.language === 'de' ? german : english;
