import { readdirSync, readFileSync } from 'node:fs';
import { URL } from 'node:url';

/** What the bundler's `require.context` does for the message catalogues; the configuration swaps it in. */
export function catalogueContext(folder: string, _deep: boolean, files: RegExp) {
  const url = new URL(`../i18n/${folder}/`, import.meta.url);
  return Object.assign((file: string) => JSON.parse(readFileSync(new URL(file, url), 'utf8')), {
    keys: () => readdirSync(url).flatMap((name) => (files.test(name) ? [`./${name}`] : [])),
  });
}

Object.assign(globalThis, { catalogueContext });
