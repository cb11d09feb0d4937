import type { Page } from '@playwright/test';

/** In the page: waits for the text, then for its frame and for a thread that is free for the next tap. */
const whenShown = (wanted: string) =>
  new Promise<number>((resolve) => {
    const look = () => {
      if (!document.body?.textContent?.includes(wanted)) requestAnimationFrame(look);
      else requestAnimationFrame(() => setTimeout(() => resolve(performance.now())));
    };
    look();
  });

/** Milliseconds from asking for the page until the text is there and the next tap would count. */
export async function timeToStart(page: Page, address: string, text: string): Promise<number> {
  await page.goto(address, { waitUntil: 'commit' });
  return page.evaluate(whenShown, text);
}

/** Milliseconds from the end of the service's answer until the text is there. */
export async function timeToDraw(page: Page, tap: () => Promise<void>, answer: string, text: string) {
  const whenDrawn = page.evaluate(whenShown, text);
  await tap();
  const shown = await whenDrawn;
  const answered = await page.evaluate((path) => {
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    return requests.find(({ name }) => name.endsWith(path))?.responseEnd;
  }, answer);
  return shown - (answered ?? Number.NaN);
}

/** Milliseconds from the tap until the text is there. */
export async function timeToOpen(page: Page, tap: () => Promise<void>, text: string): Promise<number> {
  const tapped = page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        addEventListener('click', ({ timeStamp }) => resolve(timeStamp), { capture: true, once: true });
      }),
  );
  const shown = page.evaluate(whenShown, text);
  await tap();
  return (await shown) - (await tapped);
}

/** Milliseconds from each key until its letter can be seen. */
export async function timesToLetter(page: Page, text: string): Promise<number[]> {
  const times = await page.evaluateHandle(() => {
    const list: number[] = [];
    const note = ({ timeStamp }: Event) => {
      requestAnimationFrame(() => setTimeout(() => list.push(performance.now() - timeStamp)));
    };
    addEventListener('keydown', note, { capture: true });
    return list;
  });
  await page.keyboard.type(text, { delay: 150 });
  await page.waitForTimeout(300);
  return times.jsonValue();
}

const FRAME = 1000 / 60;

/** How many frames in a hundred come late while a thumb flings the page far down. */
export async function lateFrames(page: Page): Promise<number> {
  const counting = page.evaluate(async (frame) => {
    const start = performance.now();
    let [last, late] = [start, 0];
    while (last - start < 4000) {
      const now = await new Promise<number>(requestAnimationFrame);
      late += Math.max(0, Math.round((now - last) / frame) - 1);
      last = now;
    }
    return (100 * late * frame) / (last - start);
  }, FRAME);
  const device = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    device.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 200, y }] });
  for (let fling = 0; fling < 12; fling++) {
    await touch('touchStart', 700);
    for (let y = 700; y > 100; y -= 60) {
      await touch('touchMove', y);
      await page.waitForTimeout(12);
    }
    await touch('touchEnd');
    await page.waitForTimeout(150);
  }
  return counting;
}

/** Milliseconds of the longest standstill within the next few seconds. */
export const longestFrame = (page: Page): Promise<number> =>
  page.evaluate(async () => {
    const start = performance.now();
    let [last, longest] = [start, 0];
    while (last - start < 6000) {
      const now = await new Promise<number>(requestAnimationFrame);
      longest = Math.max(longest, now - last);
      last = now;
    }
    return longest;
  });

export const median = (values: number[]): number =>
  values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
