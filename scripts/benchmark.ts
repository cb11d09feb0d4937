import { type Browser, chromium } from '@playwright/test';
import type { Measure, Phone } from '@/benchmark/measures';
import setUp from '@/e2e/global-setup';
import { findChromium } from './chromium';

/** How many times slower than this machine a cheap phone is. */
const SLOWER = 4;

async function onPhone(browser: Browser, speed: number, { run }: Measure): Promise<number> {
  const context = await browser.newContext({
    baseURL: process.env.TAVREL_APP,
    viewport: { width: 393, height: 851 },
    deviceScaleFactor: 2,
    hasTouch: true,
    locale: 'en-GB',
  });
  // The compiler calls this in the functions that are sent to the page.
  await context.addInitScript('globalThis.__name = (named) => named');
  const page = await context.newPage();
  const device = await context.newCDPSession(page);
  const phone: Phone = {
    page,
    slowDown: async () => void (await device.send('Emulation.setCPUThrottlingRate', { rate: speed })),
    async loseService() {
      await context.addInitScript(() => Object.defineProperty(navigator, 'onLine', { get: () => false }));
      await device.send('Network.enable');
      await device.send('Network.setBlockedURLs', { urls: [`${process.env.TAVREL_SANDBOX}/*`] });
    },
  };
  const figure = await run(phone);
  await context.close();
  return figure;
}

/** Prints what people feel of the app's speed, each figure beside the one to reach. */
async function main() {
  const wanted = process.argv[2] ?? '';
  const tearDown = await setUp();
  const { MEASURES } = await import('@/benchmark/measures');
  const browser = await chromium.launch({ executablePath: await findChromium() });
  try {
    for (const measure of MEASURES.filter(({ name }) => name.toLowerCase().includes(wanted))) {
      console.log(measure.name);
      for (const [at, speed] of [1, SLOWER].entries()) {
        const figure = await onPhone(browser, speed, measure);
        const target = measure.targets[at] ?? 0;
        const digits = measure.unit === 'ms' ? 0 : 1;
        const verdict = figure <= target ? 'reached' : 'MISSED';
        const label = speed === 1 ? 'full speed' : `${speed} times slower`;
        console.log(
          `  ${label.padEnd(16)}${figure.toFixed(digits).padStart(6)} ${measure.unit.padEnd(6)} to reach: ${target}  ${verdict}`,
        );
      }
    }
  } finally {
    await browser.close();
    await tearDown();
  }
}

main();
