/*
 * Runs the same figures through the number helpers in three languages and compares what each of
 * them writes.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { loadDictionary, setTranslationLanguage, translateNow } from '@/i18n';
import { forExample, formatCurrency, formatNumber, formatPercent } from './numbers';

// The helpers translate synchronously, so the dictionaries have to be there before the first test.
beforeAll(() => Promise.all(['de', 'fr'].map(loadDictionary)));
afterAll(() => setTranslationLanguage());

test.each([
  ['en', '€1,234.50', '12.5', '2.0', '7.25%', '1.5 hr', 'e.g. 1250.00'],
  ['de', '1.234,50 €', '12,5', '2,0', '7,25 %', '1,5 Std.', 'z. B. 1250,00'],
  ['fr', '1 234,50 €', '12,5', '2,0', '7,25 %', '1,5 h', 'par ex. 1250,00'],
])('%s has its own way to write figures', (language, ...expected) => {
  // The language is read at each call, so it must be set before the list below is built.
  setTranslationLanguage(language);
  const written = [
    formatCurrency(123_450, 'EUR'),
    formatNumber(12.5),
    formatNumber(2, 1),
    formatPercent(7.25),
    translateNow('mobile.duration.hours', { count: 1.5 }),
    forExample('1250.00'),
  ];
  // Some languages write no-break spaces, which look like plain ones in the table; each becomes a
  // plain space before comparing.
  expect(written.map((text) => text.replace(/\s/g, ' '))).toEqual(expected);
});
