import { fileURLToPath } from 'node:url';
import { transformAsync } from '@babel/core';
import { createServer, type Plugin } from 'vite';
import { cataloguesInVite } from './catalogues-in-vite.mjs';

/**
 * Shows the UI kit in a browser, every part in every state. It is a page of its own beside the app: the session
 * is a sample one, React Native comes through its web port, and the address carries the theme, the text size,
 * the language and the accent.
 */
const at = (path: string) => fileURLToPath(new URL(`../${path}`, import.meta.url));

const sampleSession = at('ui/gallery/session.ts');
const scaledText = at('ui/gallery/react-native.tsx');

const standIns: Plugin = {
  name: 'gallery-stand-ins',
  enforce: 'pre',
  resolveId(source, importer = '') {
    if (/(\/data|^\.\.?)\/session$/.test(source) && !importer.includes('/gallery/')) return sampleSession;
    if (source !== 'react-native') return null;
    return importer === scaledText ? this.resolve('react-native-web', importer) : scaledText;
  },
};

/** As in the app, so that a list here is as quick as one there. */
const reactCompiler: Plugin = {
  name: 'react-compiler',
  enforce: 'pre',
  async transform(code, id) {
    if (!id.endsWith('.tsx') || id.includes('node_modules')) return null;
    const made = await transformAsync(code, {
      filename: id,
      configFile: false,
      babelrc: false,
      sourceMaps: true,
      plugins: ['babel-plugin-react-compiler'],
      parserOpts: { plugins: ['typescript', 'jsx'] },
    });
    return made?.code ? { code: made.code, map: made.map } : null;
  },
};

const server = createServer({
  configFile: false,
  root: at('ui/gallery'),
  cacheDir: at('.cache/gallery'),
  define: { __DEV__: 'true', 'process.env': '({})' },
  resolve: {
    extensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.mjs', '.js', '.json'],
    alias: [
      { find: /^@\//, replacement: at('') },
      { find: /^expo-router$/, replacement: at('scripts/router-stand-in.ts') },
    ],
  },
  plugins: [cataloguesInVite, standIns, reactCompiler],
  server: { port: Number(process.env.PORT ?? 5199), fs: { allow: [at('')] } },
});
server.then((gallery) => gallery.listen()).then((gallery) => gallery.printUrls());
