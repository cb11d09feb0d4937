import { check, type Outcome, suite } from './checks';
import { findChromium } from './chromium';

const BROWSER_REPORT = '.cache/reports/browser.json';

/** Runs the tests of some projects of `vitest.config.mts`. */
function vitest(name: string, ...projects: string[]): Promise<Outcome> {
  const report = `.cache/reports/${projects[0]}.json`;
  return suite<{ numPassedTests: number; numFailedTests: number }>({
    name,
    command: [
      'vitest',
      'run',
      ...projects.map((project) => `--project=${project}`),
      '--reporter=default',
      '--reporter=json',
      `--outputFile.json=${report}`,
    ],
    report,
    count: ({ numPassedTests, numFailedTests }) => ({ passed: numPassedTests, failed: numFailedTests }),
  });
}

async function browserTests(): Promise<Outcome> {
  const chromium = await findChromium();
  if (!chromium) {
    console.log('FAILED browser tests: install Chromium, or name it: CHROMIUM=/path/to/chromium npm test');
    return { passed: 0, failed: 1 };
  }
  return suite<{ stats: { expected: number; flaky: number; unexpected: number } }>({
    name: 'browser tests',
    command: ['playwright', 'test', '--config', 'e2e/playwright.config.ts'],
    env: { CHROMIUM: chromium },
    report: BROWSER_REPORT,
    count: ({ stats }) => ({ passed: stats.expected + stats.flaky, failed: stats.unexpected }),
  });
}

/** Everything that must hold before a change lands, the quick checks first. */
async function main() {
  const outcomes = [
    // The types of the app's paths, without which the compiler lets any path pass.
    await check('paths', 'expo', 'customize', 'tsconfig.json'),
    ...(await Promise.all([
      check('types', 'tsc', '--noEmit'),
      check('lint and format', 'biome', 'check', '--error-on-warnings'),
    ])),
    await vitest('unit tests', 'app', 'node'),
    // Both wait more than they work.
    ...(await Promise.all([vitest('Android tests', 'android-phone'), browserTests()])),
  ];
  const sum = (part: keyof Outcome) => outcomes.reduce((total, outcome) => total + outcome[part], 0);
  console.log(`${sum('passed')} passed, ${sum('failed')} failed`);
  process.exitCode = sum('failed') === 0 ? 0 : 1;
}

main();
