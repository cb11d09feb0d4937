import { catalogueFiles } from './catalogue-files';
import { english } from './english';
import { DEFAULT_LANGUAGE, isSupportedLanguage, type Language } from './languages';

export interface MessageTree {
  readonly [name: string]: MessageEntry;
}
export type MessageEntry = string | MessageTree;
export type MessageCatalogue = MessageTree;

type Leaves<Tree> = {
  [Name in keyof Tree & string]: Tree[Name] extends string ? Name : `${Name}.${Leaves<Tree[Name]>}`;
}[keyof Tree & string];

/** The dotted path of a text in the English catalogue: a wrong key does not compile. */
export type MessageKey = Leaves<typeof english>;

const trees = new Map<Language, MessageTree>([[DEFAULT_LANGUAGE, english]]);

/** The language's own texts, without English filled in; English for an unsupported code. */
export function getDictionary(code?: string | null): MessageTree {
  const language = isSupportedLanguage(code) ? code : DEFAULT_LANGUAGE;
  const known = trees.get(language);
  if (known || language === DEFAULT_LANGUAGE) return known ?? english;
  const tree = readCatalogues(language);
  trees.set(language, tree);
  return tree;
}

function readCatalogues(language: Exclude<Language, typeof DEFAULT_LANGUAGE>): MessageTree {
  const files = catalogueFiles[language]();
  const written = new Set(files.keys());
  return Object.fromEntries(
    Object.keys(english).map((namespace) => {
      const file = `./${namespace}.json`;
      return [namespace, written.has(file) ? (files(file) as MessageCatalogue) : {}];
    }),
  );
}

/** Walks a dotted key through a tree and gives the text or the group that it ends on. */
export function getPath(tree: MessageTree | null | undefined, key: string): MessageEntry | undefined {
  let entry: MessageEntry | undefined = tree ?? undefined;
  for (const name of key.split('.')) {
    if (entry === undefined || typeof entry === 'string' || !Object.hasOwn(entry, name)) return undefined;
    entry = entry[name];
  }
  return entry;
}

/** The English tree with the language's texts laid over it. */
export function mergedDictionary(code?: string | null): MessageTree {
  const tree = getDictionary(code);
  return tree === english ? english : mergeOver(english, tree);
}

export function mergeOver(base: MessageTree, over: MessageTree): MessageTree {
  const merged: Record<string, MessageEntry> = { ...base };
  for (const [name, entry] of Object.entries(over)) {
    const below = Object.hasOwn(base, name) ? base[name] : undefined;
    merged[name] = isGroup(entry) && isGroup(below) ? mergeOver(below, entry) : entry;
  }
  return merged;
}

function isGroup(entry: MessageEntry | null | undefined): entry is MessageTree {
  return typeof entry === 'object' && entry !== null;
}

export const dictionaryUrl = (code: string) => `/api/i18n/${code}`;

/** Every catalogue is built into the app: there is nothing to fetch. */
export function prefetchDictionary(_code: string): void {}
