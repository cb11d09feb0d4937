import { defineConfig } from '@playwright/test';

const ZONE = 'Europe/London';

// It is the same day for the tests and their service as on the phone.
process.env.TZ = ZONE;

/** Whole flows at phone size, against one sandbox that all tests share. */
export default defineConfig({
  testDir: '.',
  outputDir: '../.cache/e2e-results',
  globalSetup: './global-setup.ts',
  fullyParallel: true,
  workers: '75%',
  // On a busy machine each step may take long, and a whole day in the cellar many times that.
  timeout: 300_000,
  expect: { timeout: 60_000 },
  forbidOnly: Boolean(process.env.CI),
  reporter: [['list'], ['json', { outputFile: '../.cache/reports/browser.json' }]],
  use: {
    baseURL: process.env.TAVREL_APP,
    viewport: { width: 393, height: 851 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'en-GB',
    timezoneId: ZONE,
    launchOptions: { executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium' },
    actionTimeout: 60_000,
    trace: 'retain-on-failure',
    screenshot: 'only-on-failure',
  },
});
