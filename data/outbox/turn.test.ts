// @vitest-environment node
import { expect, test, vi } from 'vitest';

test('writes leave one at a time, also from several tabs of a browser', async () => {
  const openTab = async () => {
    vi.resetModules();
    return import('./turn');
  };
  const tabs = [await openTab(), await openTab()];
  const seen: string[] = [];
  const write = (name: string) => async () => {
    seen.push(`${name} begins`);
    await new Promise((resolve) => setTimeout(resolve, 1));
    seen.push(`${name} ends`);
  };
  await Promise.all(tabs.flatMap(({ inTurn }, tab) => [inTurn(write(`${tab}a`)), inTurn(write(`${tab}b`))]));
  expect(seen.filter((_, at) => at % 2 === 0).map((begun) => begun.replace('begins', 'ends'))).toEqual(
    seen.filter((_, at) => at % 2 === 1),
  );
});
