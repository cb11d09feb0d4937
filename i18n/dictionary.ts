import { catalogueFiles } from './catalogue-files';
import { english } from './english';
import { DEFAULT_LANGUAGE, isSupportedLanguage, type Language } from './languages';

export interface MessageTree {
  readonly [name: string]: MessageEntry;
}
type MessageEntry = string | MessageTree;
export type MessageCatalogue = MessageTree;

type Leaves<Tree> = {
  [Name in keyof Tree & string]: Tree[Name] extends string ? Name : `${Name}.${Leaves<Tree[Name]>}`;
}[keyof Tree & string];

/** The dotted path of a text in the English catalogue: a wrong key does not compile. */
export type MessageKey = Leaves<typeof english>;

const trees = new Map<Language, MessageTree>([[DEFAULT_LANGUAGE, english]]);

/** Fetches the language's texts before they are used, and says whether they are there. */
export async function loadDictionary(code?: string | null): Promise<boolean> {
  if (!isSupportedLanguage(code) || code === DEFAULT_LANGUAGE || trees.has(code)) return true;
  try {
    trees.set(code, await readCatalogues(code));
    return true;
  } catch (error) {
    console.warn('[i18n] could not load the texts of', code, error);
    return false;
  }
}

/** The language's own texts, without English filled in; English for an unsupported code and one not loaded. */
export function getDictionary(code?: string | null): MessageTree {
  return (isSupportedLanguage(code) && trees.get(code)) || english;
}

async function readCatalogues(language: Exclude<Language, typeof DEFAULT_LANGUAGE>): Promise<MessageTree> {
  const { default: files } = await catalogueFiles[language]();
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

/** Has the texts at hand by the time that somebody chooses the language. */
export function prefetchDictionary(code: string): void {
  void loadDictionary(code);
}
