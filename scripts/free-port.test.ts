import { expect, test } from 'vitest';
import { freePort } from './free-port';

test('two that ask at the same moment get a port each', async () => {
  const ports = await Promise.all([freePort(18_300), freePort(18_300)]);
  expect(new Set(ports).size).toBe(2);
});
