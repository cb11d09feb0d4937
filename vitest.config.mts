import { fileURLToPath } from 'node:url';
import { defineConfig } from 'vitest/config';
import { cataloguesInVite } from './scripts/catalogues-in-vite.mts';

const root = fileURLToPath(new URL('.', import.meta.url));

/** These set the zone of the phone, which is that of a whole process: a thread can't have its own. */
const WITH_OWN_ZONE = ['ui/dates/dates.test.ts', 'features/jobs/booking/edit-job.test.ts'];

// The business of most tests is there, and it has to be the same day on the phone, wherever and whenever they run.
process.env.TZ = 'Europe/London';

/** Unit tests run the browser's half of the app: `.web` files first, React Native through its web port. */
export default defineConfig({
  resolve: {
    extensions: ['.web.tsx', '.web.ts', '.tsx', '.ts', '.mjs', '.js', '.json'],
    alias: [
      { find: /^@\//, replacement: root },
      { find: /^react-native$/, replacement: 'react-native-web' },
      { find: /^expo-router$/, replacement: `${root}scripts/router-stand-in.ts` },
    ],
  },
  define: { __DEV__: 'false' },
  plugins: [cataloguesInVite],
  test: {
    // Files that start a sandbox take turns at the processor, and others may want it too.
    testTimeout: 120_000,
    hookTimeout: 120_000,
    expect: { poll: { timeout: 20_000 } },
    setupFiles: './scripts/patient-tests.ts',
    projects: [
      {
        extends: true,
        test: {
          name: 'node',
          environment: 'node',
          include: ['{i18n,rules,sandbox,scripts}/**/*.test.ts', ...WITH_OWN_ZONE],
        },
      },
      {
        extends: true,
        test: {
          name: 'app',
          environment: 'jsdom',
          include: ['{platform,data,ui,shell,features}/**/*.test.{ts,tsx}'],
          exclude: WITH_OWN_ZONE,
          pool: 'threads',
        },
      },
      {
        extends: true,
        test: {
          name: 'android-phone',
          environment: 'node',
          include: ['android-phone/**/*.test.ts'],
          globalSetup: './android-phone/set-up.ts',
        },
      },
    ],
  },
});
