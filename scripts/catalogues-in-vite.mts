import { readdirSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Plugin } from 'vite';

/** Gives unit tests and the gallery a language's message catalogues as the app's bundler does, in one piece. */
export const cataloguesInVite: Plugin = {
  name: 'catalogues',
  enforce: 'pre',
  transform(_code, id) {
    if (!/\/i18n\/catalogues\/\w+\/index\.ts$/.test(id)) return null;
    const folder = dirname(id);
    const files = readdirSync(folder).filter((name) => name.endsWith('.json'));
    const texts = files.map((name) => `'./${name}': ${readFileSync(join(folder, name), 'utf8')}`);
    return `const files = { ${texts.join()} };
      export default Object.assign((file) => files[file], { keys: () => Object.keys(files) });`;
  },
};
