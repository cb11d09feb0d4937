/*
 * Checks which errors count as coming from an older deployment and how often a tab may reload for
 * them.
 */
import { expect, test } from 'vitest';
import { claimStaleDeploymentReload, isStaleDeploymentError } from './stale-deployment';

test.each([
  [Object.assign(new Error('offline'), { name: 'ChunkLoadError' }), true],
  [new Error('Loading CSS chunk 712 failed.\n(/a.css)'), true],
  ['Error: failed to find server action "x".', true],
  [{ message: 'Server Action "4f" was not found on the server.' }, true],
  [{ message: 712 }, false],
  [new Error('Loading failed'), false],
  [undefined, false],
])('%s comes from an older deployment: %s', (error, stale) => {
  expect(isStaleDeploymentError(error)).toBe(stale);
});

test('a tab reloads once in five minutes', () => {
  // Not a number, so it doesn't count as an earlier claim.
  let stored: string | null = 'x';
  const storage = {
    getItem: () => stored,
    setItem: (_key: string, value: string) => {
      stored = value;
    },
  };
  // The claim made at 1000 still holds after 299,999 ms and ends at exactly 300,000. The time 2000
  // lies before the claim at 301,000, so it is refused too.
  const claims = [1000, 300_999, 301_000, 2000].map((now) => claimStaleDeploymentReload(storage, now));
  expect(claims).toEqual([true, false, true, false]);
  expect(stored).toBe('301000');
});

// If the claim can't be recorded, nothing would stop a loop, so the reload is refused.
test('a tab without a storage never reloads', () => {
  const shut = () => {
    throw new Error('denied');
  };
  expect(claimStaleDeploymentReload(null)).toBe(false);
  expect(claimStaleDeploymentReload({ getItem: () => null, setItem: shut })).toBe(false);
});
