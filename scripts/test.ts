import { check, type Outcome, suite } from './checks';
import { findChromium } from './chromium';

const UNIT_REPORT = '.cache/reports/unit.json';
const BROWSER_REPORT = '.cache/reports/browser.json';

const unitTests = () =>
  suite<{ numPassedTests: number; numFailedTests: number }>({
    name: 'unit tests',
    command: ['vitest', 'run', '--reporter=default', '--reporter=json', `--outputFile.json=${UNIT_REPORT}`],
    report: UNIT_REPORT,
    count: (report) => ({ passed: report.numPassedTests, failed: report.numFailedTests }),
  });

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
    ...(await Promise.all([
      unitTests(),
      check('Android bundle', 'expo', 'export', '-p', 'android', '--output-dir', '.cache/android'),
    ])),
    await browserTests(),
  ];
  const sum = (part: keyof Outcome) => outcomes.reduce((total, outcome) => total + outcome[part], 0);
  console.log(`${sum('passed')} passed, ${sum('failed')} failed`);
  process.exitCode = sum('failed') === 0 ? 0 : 1;
}

main();
