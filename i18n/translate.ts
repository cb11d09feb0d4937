import { numberText } from './decimal-mark';
import { getDictionary, getPath, type MessageKey } from './dictionary';
import { isKeyedMessage, type KeyedMessage, type MessageValues } from './keyed-message';

export type Translator = (key: MessageKey, values?: MessageValues) => string;

/** The key's text in the language, else in English, else the key itself. */
export function translate(language: string | null | undefined, key: string): string {
  return findText(language, key) ?? key;
}

function findText(language: string | null | undefined, key: string): string | undefined {
  for (const tree of [getDictionary(language), getDictionary()]) {
    const entry = getPath(tree, key);
    if (typeof entry === 'string') return entry;
  }
  return undefined;
}

/** Puts the values in place of the text's "{name}" marks; a value that is a key shows that key's text. */
export function fill(language: string | null | undefined, text: string, values?: MessageValues): string {
  let filled = text;
  for (const [name, value] of Object.entries(values ?? {})) {
    const words = typeof value === 'number' ? numberText(language, value) : textOf(language, value);
    filled = filled.replaceAll(`{${name}}`, () => words);
  }
  return filled;
}

const textOf = (language: string | null | undefined, value: string): string =>
  (value.includes('.') && findText(language, value)) || value;

export function makeTranslate(language?: string | null): Translator {
  return (key, values) => fill(language, translate(language, key), values);
}

export function createTranslator(language?: string | null): (key: MessageKey) => string {
  return (key) => translate(language, key);
}

let appLanguage: string | undefined;

/** The language of texts that are made outside components. */
export function setTranslationLanguage(language?: string | null): void {
  appLanguage = language ?? undefined;
}

export function currentLanguage(): string | undefined {
  return appLanguage;
}

export function translateNow(key: MessageKey, values?: MessageValues): string {
  return fill(appLanguage, translate(appLanguage, key), values);
}

/** Renders a keyed message; a plain text, or nothing, stays as it is. */
export function say<Label extends string | null | undefined>(t: Translator, label: KeyedMessage | Label) {
  return isKeyedMessage(label) ? t(label.key, label.values) : label;
}
