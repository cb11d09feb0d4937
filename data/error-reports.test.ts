import 'fake-indexeddb/auto';
import { renderHook } from '@testing-library/react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import {
  beginErrorReports,
  flushErrorReports,
  pendingErrorCount,
  reportError,
  restartOnUpdate,
  useErrorReporter,
} from './error-reports';
import { readJson, removeJson, writeJson } from './file-store';

const online = vi.hoisted(() => vi.fn());
vi.mock('./connectivity', () => ({ isOnline: online }));
vi.mock('@/platform/device', async (original) => ({ ...(await original<object>()), endsOffScreen: true }));
const restart = vi.hoisted(() => vi.fn());
vi.mock('@/platform/app-updates', () => ({ restartApp: restart }));
const request = vi.fn<typeof fetch>();
vi.stubGlobal('fetch', request);

const reports = () => readJson<{ message: string; occurrences: number }[]>('error-reports.json');
const messages = async () => (await reports())?.map(({ message }) => message) ?? [];
const sentMessages = () => request.mock.calls.map(([, init]) => JSON.parse(String(init?.body)).message);
const numbers = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `e${from + index}`);

beforeEach(async () => {
  await removeJson('error-reports.json');
  online.mockReset().mockResolvedValue(true);
  request.mockReset().mockImplementation(async () => new Response(null, { status: 204 }));
});

test('a failure that comes back is counted, and the newest twenty are kept', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  await writeJson('error-reports.json', { of: 'something else' });
  const thrown = new Error('burst pipe');
  for (let time = 0; time < 3; time++) reportError(thrown);
  reportError(new Error('burst pipe'));
  reportError(null);
  reportError(undefined);
  reportError('a text', { fromQueue: true });
  await vi.waitFor(async () => expect(await pendingErrorCount()).toBe(4));
  expect(await reports()).toMatchObject([
    { message: 'burst pipe', occurrences: 3, stack: thrown.stack },
    { message: 'burst pipe', occurrences: 1 },
    { message: 'null', stack: null },
    { message: 'a text', fromQueue: true },
  ]);

  for (const message of numbers(1, 25)) reportError(message);
  await vi.waitFor(async () => expect(await messages()).toEqual(numbers(6, 25)));
});

test('the ten oldest are sent; a refused one stays, and so does one that came meanwhile', async () => {
  for (const message of numbers(1, 15)) reportError(message);
  await vi.waitFor(async () => expect(await pendingErrorCount()).toBe(15));
  request.mockImplementation(async (_, init) => {
    const { message } = JSON.parse(String(init?.body));
    if (message === 'e10') reportError('late');
    return new Response(null, { status: message === 'e3' ? 500 : 204 });
  });
  await flushErrorReports();
  expect(sentMessages()).toEqual(numbers(1, 10));
  expect(await messages()).toEqual(['e3', ...numbers(11, 15), 'late']);
});

test('without a signal nothing is sent, and a lost connection ends the sending', async () => {
  for (const message of numbers(1, 3)) reportError(message);
  await vi.waitFor(async () => expect(await pendingErrorCount()).toBe(3));
  online.mockResolvedValueOnce(false);
  await flushErrorReports();
  expect(request).not.toHaveBeenCalled();

  request.mockResolvedValueOnce(new Response()).mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await flushErrorReports();
  expect(await messages()).toEqual(['e2', 'e3']);
});

test('a service that never answers is given up', async () => {
  await reportError('e1');
  request.mockImplementation(
    (_, init) => new Promise((_resolve, reject) => init?.signal?.addEventListener('abort', reject)),
  );
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  onTestFinished(() => void vi.useRealTimers());
  const flushed = flushErrorReports();
  await vi.waitFor(() => expect(request).toHaveBeenCalled());
  vi.advanceTimersByTime(20_000);
  await flushed;
  expect(await messages()).toEqual(['e1']);
});

test('a start after a crash on screen reports it, and uncaught errors are reported', async () => {
  online.mockResolvedValue(false);
  await writeJson('shutdown.json', { running: true, at: '2026-02-03T10:00:00.000Z' });
  beginErrorReports();
  const { unmount } = renderHook(() => useErrorReporter());
  window.dispatchEvent(new ErrorEvent('error', { error: new Error('nobody caught me') }));
  await vi.waitFor(async () =>
    expect((await messages()).sort()).toEqual([
      'App did not shut down cleanly (last run started 2026-02-03T10:00:00.000Z)',
      'nobody caught me',
    ]),
  );
  expect(await readJson('shutdown.json')).toMatchObject({ running: true });
  unmount();
});

test('a restart on an update is no crash', async () => {
  await writeJson('shutdown.json', { running: true, at: '2026-02-03T10:00:00.000Z' });
  restart.mockImplementation(async () =>
    expect(await readJson('shutdown.json')).toMatchObject({ running: false }),
  );
  await restartOnUpdate();
  expect(restart).toHaveBeenCalledOnce();
});
