import { afterEach, beforeAll, expect, test } from 'vitest';
import {
  currentLanguage,
  getDictionary,
  getPath,
  isKeyedMessage,
  isSupportedLanguage,
  loadDictionary,
  type MessageKey,
  type MessageTree,
  makeTranslate,
  mergedDictionary,
  mergeOver,
  message,
  SUPPORTED_LANGUAGES,
  say,
  setTranslationLanguage,
  translate,
  translateNow,
} from '.';

beforeAll(() => Promise.all(SUPPORTED_LANGUAGES.map(loadDictionary)));
afterEach(() => setTranslationLanguage());

test.each([
  ['the language itself', 'de', 'common.saving', 'Wird gespeichert…'],
  ['a text with the marks that are to be filled', 'sv', 'errors.validation.required', '{field} måste anges.'],
  ['English for a region code', 'en-GB', 'common.save', 'Save'],
  ['English for another case', 'DE', 'common.save', 'Save'],
  ['a digit as the last name', 'en', 'reports.schedules.weekdays.0', 'Sunday'],
  ['the key where there is no text', 'de', 'common.save.more', 'common.save.more'],
  ['the key where it names a group', 'en', 'common.lookup', 'common.lookup'],
  ['the key where a name is empty', 'en', '.common.save', '.common.save'],
  ['the key where it names a built-in of the runtime', 'en', 'common.constructor', 'common.constructor'],
])('a lookup gives %s', (_, language, key, text) => {
  expect(translate(language, key)).toBe(text);
});

test('values fill every mark, character for character, and keys among them are translated', () => {
  const t = makeTranslate('en');
  expect(t('errors.validation.required', { field: 'errors.field.customer' })).toBe('Customer is required.');
  expect(t('errors.validation.required', { field: '$& a.b {field}' })).toBe('$& a.b {field} is required.');
  expect(t('automations.builder.smsSegments', { count: 3 })).not.toContain('{count}');
  expect(t('mobile.duration.minutes', { count: 12.5 })).toContain('12.5');
});

test('texts made outside components follow the language of the app', () => {
  expect(translateNow('common.save')).toBe('Save');
  setTranslationLanguage('de');
  expect(translateNow('common.saving')).toBe('Wird gespeichert…');
  setTranslationLanguage('xx');
  expect([translateNow('common.save'), currentLanguage()]).toEqual(['Save', 'xx']);
});

test('a keyed message from the service is rendered like one made here, and plain texts pass through', () => {
  const t = makeTranslate('en');
  const sent = JSON.parse(JSON.stringify(message('errors.validation.required', { field: 'common.name' })));
  expect(say(t, sent)).toBe('Name is required.');
  expect(say(t, 'common.save')).toBe('common.save');
  expect(say(t, null)).toBeNull();
  expect(['common.save', null, { key: 1 }, {}, { key: 'common.save' }].map(isKeyedMessage)).toEqual([
    false,
    false,
    false,
    false,
    true,
  ]);
});

test('a dictionary has every namespace, and English stands in for an unknown language', () => {
  const english = getDictionary('en');
  for (const language of SUPPORTED_LANGUAGES) {
    expect(isSupportedLanguage(language)).toBe(true);
    expect(Object.keys(getDictionary(language))).toEqual(Object.keys(english));
  }
  expect(getDictionary('xx')).toBe(english);
  expect(mergedDictionary('xx')).toBe(english);
  expect(getPath(mergedDictionary('de'), 'common.saving' satisfies MessageKey)).toBe('Wird gespeichert…');
});

const textsOf = (tree: MessageTree, path = ''): [key: string, text: string][] =>
  Object.entries(tree).flatMap(([name, entry]) =>
    typeof entry === 'string' ? [[path + name, entry]] : textsOf(entry, `${path}${name}.`),
  );

const marksOf = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort();

/** The office's page builder has further texts in one language alone. */
const isExtra = (language: string, key: string) => language === 'bg' && key.startsWith('siteBuilder.');

test('a translation has only the texts of English, with the same marks to fill', () => {
  const english = new Map(textsOf(getDictionary('en')));
  const wrong = SUPPORTED_LANGUAGES.flatMap((language) =>
    textsOf(getDictionary(language)).filter(([key, text]) => {
      const source = english.get(key);
      if (!source && isExtra(language, key)) return false;
      return !source || !text || marksOf(text).join() !== marksOf(source).join();
    }),
  );
  expect(wrong).toEqual([]);
});

test('laying one tree over another keeps both inputs and replaces across kinds', () => {
  const base = { a: { x: '1', y: '2' }, b: 'text', c: { z: '3' } };
  const over = { a: { y: '9' }, b: { deep: '4' }, c: 'flat', d: 'new' };
  expect(mergeOver(base, over)).toEqual({ a: { x: '1', y: '9' }, b: { deep: '4' }, c: 'flat', d: 'new' });
  expect(base.a).toEqual({ x: '1', y: '2' });
});
