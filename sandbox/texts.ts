import { existsSync, readFileSync } from 'node:fs';
import { fill, getPath, type MessageTree, type Translator, translate } from '@/i18n';

/** Writes in the business's language. The app has the catalogues in its bundle, the service on its disk. */
export function textsIn(language: string | null): Translator {
  const catalogues = new Map<string, MessageTree>();

  function catalogue(name: string): MessageTree {
    const file = new URL(`../i18n/catalogues/${language}/${name}.json`, import.meta.url);
    const read = catalogues.get(name) ?? (existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : {});
    catalogues.set(name, read);
    return read;
  }

  return (key, values) => {
    const [name = '', ...path] = key.split('.');
    const text = getPath(catalogue(name), path.join('.'));
    return fill(null, typeof text === 'string' ? text : translate(null, key), values);
  };
}
