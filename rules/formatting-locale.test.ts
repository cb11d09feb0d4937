import { expect, test } from 'vitest';
import { formattingLocale } from './formatting-locale';

test.each([
  [undefined, 'en-US'],
  ['', 'en-US'],
  [' EN ', 'en-US'],
  [' DE', 'de'],
  ['tlh', 'en-US'],
  ['not a tag', 'en-US'],
])('the language %j is formatted as %s', (language, locale) => {
  expect(formattingLocale(language)).toBe(locale);
});
