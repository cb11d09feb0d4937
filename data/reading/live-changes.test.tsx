/*
 * Drives the live-update hooks by hand: fake timers move the clock, `phone` moves the app to the
 * background and back, and `FakeSocket` stands in for the connection. A listener first leads to a
 * token request, and the answer to a socket whose URL carries that token. The tests then count
 * token requests, sockets and callback calls. Each test unmounts its hooks, because the check
 * after it fails on a watcher or timer left behind.
 */
import { QueryClient } from '@tanstack/react-query';
import { renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { setLiveMember, useLiveUpdates, useRealtimeTable } from './live-changes';

const phone = vi.hoisted(() => ({
  active: true,
  watchers: new Set<(active: boolean) => void>(),
  // The state changes before the watchers hear of it, so one that asks `appIsActive` gets the new
  // answer.
  turn(active: boolean) {
    phone.active = active;
    for (const watcher of phone.watchers) watcher(active);
  },
}));
vi.mock('@/platform/app-state', () => ({
  appIsActive: () => phone.active,
  watchAppState(watcher: (active: boolean) => void) {
    phone.watchers.add(watcher);
    return () => phone.watchers.delete(watcher);
  },
}));

const fetchToken = vi.hoisted(() => vi.fn());
vi.mock('../api', () => ({ apiGet: fetchToken }));

/**
 * It never connects by itself: a test calls `onopen` and `onmessage` when it wants them. `opened`
 * also keeps the closed sockets, in the order they were made.
 */
class FakeSocket {
  static opened: FakeSocket[] = [];
  closed = false;
  onopen?: () => void;
  onmessage?: (event: { data: string }) => void;
  onclose?: () => void;

  constructor(readonly url: string) {
    FakeSocket.opened.push(this);
  }

  close() {
    if (this.closed) return;
    // Set before `onclose` runs, so that a handler which closes the socket again does not start a
    // loop.
    this.closed = true;
    this.onclose?.();
  }
}
vi.stubGlobal('WebSocket', FakeSocket);

const openSockets = () => FakeSocket.opened.filter((socket) => !socket.closed);
/**
 * Moving the clock by nothing still lets waiting promises finish, so a token request gets its
 * answer and the socket is made.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const listen = (table: string, enabled?: boolean) => {
  const callback = vi.fn();
  return { callback, ...renderHook(() => useRealtimeTable(table, '*', callback, enabled)) };
};

beforeEach(() => {
  vi.useFakeTimers();
  FakeSocket.opened = [];
  phone.active = true;
  setLiveMember(true);
  let tokens = 0;
  // Tokens are numbered from `t/1` in each test, which tells the sockets apart; the slash shows
  // that the token is encoded in the URL, as `t%2F1`.
  fetchToken.mockReset().mockImplementation(async () => ({ token: `t/${++tokens}` }));
});

afterEach(() => {
  expect(phone.watchers.size).toBe(0);
  // The count needs the fake clock, so it comes before the real one is restored.
  expect(vi.getTimerCount()).toBe(0);
  vi.useRealTimers();
});

test('all listeners share one socket, which goes with the last of them', async () => {
  const listeners = [listen('jobs'), listen('jobs'), listen('invoices')];
  const deaf = [listen('jobs', false), listen('customers')];
  await settle();
  expect(fetchToken).toHaveBeenCalledTimes(1);
  expect(FakeSocket.opened.map(({ url }) => url)).toEqual(['ws://127.0.0.1:54320/live?token=t%2F1']);

  const [socket] = FakeSocket.opened;
  // Only the first message counts: the second has another type, `null` parses to no record, and
  // the last is not valid JSON. Both listeners on jobs are therefore called once, the others not
  // at all.
  for (const data of ['{"type":"changed","entity":"job"}', '{"type":"hello","entity":"job"}', 'null', '{']) {
    socket?.onmessage?.({ data });
  }
  expect([...listeners, ...deaf].map(({ callback }) => callback.mock.calls.length)).toEqual([1, 1, 0, 0, 0]);

  for (const { unmount } of [...listeners, ...deaf]) unmount();
  expect(openSockets()).toEqual([]);
});

test('a dropped socket comes back, after longer and longer waits', async () => {
  const { unmount } = listen('jobs');
  await settle();
  FakeSocket.opened[0]?.onopen?.();
  fetchToken.mockRejectedValue(new Error('offline'));
  FakeSocket.opened[0]?.close();

  // The wait doubles from one second and stops at 30, where doubling again would give 32. The
  // first wait follows the closed socket, the later ones a refused token request.
  for (const wait of [1000, 2000, 4000, 8000, 16_000, 30_000, 30_000]) {
    const calls = fetchToken.mock.calls.length;
    // One millisecond short of the wait nothing may have been asked yet.
    await vi.advanceTimersByTimeAsync(wait - 1);
    expect(fetchToken).toHaveBeenCalledTimes(calls);
    await vi.advanceTimersByTimeAsync(1);
    expect(fetchToken).toHaveBeenCalledTimes(calls + 1);
  }
  fetchToken.mockResolvedValue({ token: 'new' });
  await vi.advanceTimersByTimeAsync(30_000);
  expect(openSockets()).toHaveLength(1);
  FakeSocket.opened.at(-1)?.onopen?.();
  unmount();
});

test('the socket is renewed with a fresh token every four minutes, and for another member', async () => {
  const { unmount } = listen('jobs');
  await settle();
  await vi.advanceTimersByTimeAsync(240_000);
  setLiveMember(true);
  await settle();
  expect(FakeSocket.opened.map(({ url, closed }) => [url.slice(-1), closed])).toEqual([
    ['1', true],
    ['2', true],
    ['3', false],
  ]);
  // Two sockets have been replaced, yet a single timer runs, so neither of them left one behind.
  expect(vi.getTimerCount()).toBe(1);
  unmount();
});

test('in the background there is no socket, also for who starts to listen after the return', async () => {
  const first = listen('jobs');
  await settle();
  phone.turn(false);
  expect(openSockets()).toEqual([]);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(FakeSocket.opened).toHaveLength(1);
  // Nobody listens when the app returns, so the second listener has to find out for itself that it
  // is active.
  first.unmount();

  phone.turn(true);
  const second = listen('jobs');
  await settle();
  expect(openSockets()).toHaveLength(1);
  second.unmount();
});

test('what may have changed while there was no socket is read once when there is one again', async () => {
  const { callback, unmount } = listen('jobs');
  // Opens the newest socket and gives the number of calls so far, not just the new ones.
  const told = async () => {
    await settle();
    FakeSocket.opened.at(-1)?.onopen?.();
    return callback.mock.calls.length;
  };
  expect(await told()).toBe(0);
  phone.turn(false);
  phone.turn(true);
  expect(await told()).toBe(1);
  // A renewal leaves a gap as well, so the count goes from 1 to 2.
  await vi.advanceTimersByTimeAsync(240_000);
  expect(await told()).toBe(2);
  // The next member's screens have just read everything.
  setLiveMember(true);
  expect(await told()).toBe(2);
  unmount();
});

test('a socket that nobody wants any more is not opened', async () => {
  const { unmount } = listen('jobs');
  // The listener leaves before the token's answer has been handled, and that answer must then open
  // nothing.
  unmount();
  await settle();
  expect(FakeSocket.opened).toEqual([]);
});

test('nobody listens without a membership, and a token of the last member opens nothing for the next', async () => {
  setLiveMember(false);
  const { unmount } = listen('jobs');
  await settle();
  expect(fetchToken).not.toHaveBeenCalled();

  let answer = (_: { token: string }) => {};
  // Only the first request hangs until `answer` is called; the next one gets `t/1` from the setup.
  fetchToken.mockImplementationOnce(() => new Promise((resolve) => (answer = resolve)));
  setLiveMember(true);
  setLiveMember(false);
  setLiveMember(true);
  await settle();
  // The old answer arrives when a member is signed in again, so a check for just any member would
  // let it through.
  answer({ token: 'of the last' });
  await settle();
  expect(FakeSocket.opened.map(({ url }) => url)).toEqual([expect.stringContaining('token=t%2F1')]);
  unmount();
});

test('who begins to listen while the service refuses waits with the others', async () => {
  fetchToken.mockRejectedValue(new Error('403'));
  const first = listen('jobs');
  await vi.advanceTimersByTimeAsync(1500);
  const second = listen('chat_messages');
  await vi.advanceTimersByTimeAsync(1000);
  // The requests fall at 0 and 1000 ms, and the next is due at 3000. At 2500 a request of the
  // second listener's own would have made three.
  expect(fetchToken).toHaveBeenCalledTimes(2);
  first.unmount();
  second.unmount();
});

test('news that come in a burst refresh the data together', async () => {
  const client = new QueryClient();
  const refreshed = vi.spyOn(client, 'invalidateQueries');
  const { unmount } = renderHook(() => useLiveUpdates(client));
  await settle();
  const news = { data: '{"type":"changed","entity":"job_note"}' };
  for (let told = 0; told < 50; told++) FakeSocket.opened[0]?.onmessage?.(news);
  await vi.advanceTimersByTimeAsync(1000);
  // Fifty messages lead to two rounds over the two keys that `touchedBy('job-note')` names, four
  // calls instead of a hundred.
  expect(refreshed.mock.calls.map(([filters]) => filters?.queryKey?.[0])).toEqual([
    'job-notes',
    'job',
    'job-notes',
    'job',
  ]);
  unmount();
});
