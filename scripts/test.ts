import { spawn } from 'node:child_process';
import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { findChromium } from './chromium';

/** `npm test`: everything that must hold before a change lands, the quick checks first. */
const REPORTS = '.cache/reports';
mkdirSync(REPORTS, { recursive: true });

interface Outcome {
  passed: number;
  failed: number;
}
const total: Outcome = { passed: 0, failed: 0 };

function run(command: string, args: string[], env: Record<string, string> = {}) {
  const started = Date.now();
  return new Promise<{ ok: boolean; output: string; seconds: string }>((resolve) => {
    const child = spawn(command, args, {
      env: { ...process.env, CI: '1', EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1', ...env },
    });
    let output = '';
    for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
    child.on('error', (error) => (output += error.message));
    child.on('close', (code) =>
      resolve({ ok: code === 0, output, seconds: ((Date.now() - started) / 1000).toFixed(1) }),
    );
  });
}

/** A check that stands or falls as a whole. */
async function check(name: string, command: string, args: string[]) {
  const { ok, output, seconds } = await run(command, args);
  report(name, ok ? { passed: 1, failed: 0 } : { passed: 0, failed: 1 }, ok, output, seconds);
}

/** A test runner that writes its counts to a report; one that breaks before it counts has failed. */
async function suite(
  name: string,
  command: string,
  args: string[],
  file: string,
  count: (report: never) => Outcome,
  env: Record<string, string> = {},
) {
  const { ok, output, seconds } = await run(command, args, env);
  const counted: Outcome = existsSync(file)
    ? count(JSON.parse(readFileSync(file, 'utf8')) as never)
    : { passed: 0, failed: 0 };
  if (!ok && counted.failed === 0) counted.failed = 1;
  report(name, counted, ok, output, seconds);
}

function report(name: string, { passed, failed }: Outcome, ok: boolean, output: string, seconds: string) {
  total.passed += passed;
  total.failed += failed;
  console.log(
    `${ok ? 'ok    ' : 'FAILED'} ${name} (${seconds} s${passed + failed > 1 ? `, ${passed} passed` : ''})`,
  );
  if (!ok) console.log(output.trimEnd());
}

await Promise.all([
  check('types', 'tsc', ['--noEmit']),
  check('lint and format', 'biome', ['check', '--error-on-warnings']),
]);

await Promise.all([
  suite(
    'unit tests',
    'vitest',
    ['run', '--reporter=default', '--reporter=json', `--outputFile.json=${REPORTS}/unit.json`],
    `${REPORTS}/unit.json`,
    (r: { numPassedTests: number; numFailedTests: number }) => ({
      passed: r.numPassedTests,
      failed: r.numFailedTests,
    }),
  ),
  check('Android bundle', 'expo', ['export', '-p', 'android', '--output-dir', '.cache/android']),
]);

const chromium = await findChromium();
if (chromium) {
  await suite(
    'browser tests',
    'playwright',
    ['test', '--config', 'e2e/playwright.config.ts'],
    `${REPORTS}/browser.json`,
    (r: { stats: { expected: number; flaky: number; unexpected: number } }) => ({
      passed: r.stats.expected + r.stats.flaky,
      failed: r.stats.unexpected,
    }),
    { CHROMIUM: chromium },
  );
} else {
  console.log(
    'FAILED browser tests: no Chromium. Install it, or name it: CHROMIUM=/path/to/chromium npm test',
  );
  total.failed++;
}

console.log(`${total.passed} passed, ${total.failed} failed`);
process.exit(total.failed === 0 ? 0 : 1);
