import { useSyncExternalStore } from 'react';
import { ApiError, apiPost } from '@/data/api';
import { readJson, writeJson } from '@/data/file-store';
import { createLine } from '@/data/in-turn';
import { storedSession } from '@/data/session/stored-session';
import type { SeenPosition } from '@/platform/background-location';
import { MINUTE_MS } from '@/rules';
import { stopTrackingUnless, type TrackingTarget } from './tracking';

/** A position that waits to be sent. */
export interface LocationPing extends SeenPosition {
  jobId: string | null;
  userId: string;
}

const BUFFER = 'location-buffer.json';
const LAST_SEND = 'location-flushed.json';
const MOST_KEPT = 200;
const ENOUGH_TO_SEND = 20;

/** Nothing is added while the buffer is being cut, so neither undoes the other. */
const inTurn = createLine();

const readBuffer = async () => (await readJson<LocationPing[]>(BUFFER)) ?? [];

const keepOnly = (isKept: (ping: LocationPing) => boolean) =>
  inTurn(async () => {
    const pings = await readBuffer();
    const kept = pings.filter(isKept);
    if (kept.length < pings.length) await writeJson(BUFFER, kept);
    return kept;
  });

/** How many positions wait for a signal. */
export const bufferedCount = async (): Promise<number> => (await readBuffer()).length;

/** Keeps positions until they are sent, and sends them when it is time. */
export async function recordPositions(positions: SeenPosition[], target: TrackingTarget): Promise<void> {
  const { jobId, userId, startedAt } = target;
  const waiting = await inTurn(async () => {
    const pings = [...(await readBuffer()), ...positions.map((seen) => ({ ...seen, jobId, userId }))];
    await writeJson(BUFFER, pings.slice(-MOST_KEPT));
    return pings.length;
  });
  const lastSend = (await readJson<{ at: number }>(LAST_SEND))?.at ?? 0;
  const isDue = Math.abs(Date.now() - lastSend) >= 10 * MINUTE_MS || Date.parse(startedAt) > lastSend;
  if (isDue || waiting >= ENOUGH_TO_SEND) await flushBuffer();
}

let running: { since: number; sending: Promise<void>; give: AbortController } | undefined;

/**
 * Sends the signed-in member's positions, one batch at a time: who comes meanwhile waits for that one. A phone that
 * sleeps stops its timers too, so a batch without its whole answer after a minute is given up by the next caller.
 */
export function flushBuffer(): Promise<void> {
  if (running && Date.now() - running.since < MINUTE_MS) return running.sending;
  running?.give.abort();
  const give = new AbortController();
  const sending = send(give.signal)
    // They wait for the next try.
    .catch(() => undefined)
    .finally(() => {
      if (running?.give === give) running = undefined;
    });
  running = { since: Date.now(), sending, give };
  return sending;
}

async function send(signal: AbortSignal): Promise<void> {
  const userId = (await storedSession())?.user.id;
  if (!userId) return;
  // Who has gone can't be asked any more: their positions must not go out as somebody else's.
  const pings = await keepOnly((ping) => ping.userId === userId);
  if (pings.length === 0) return;
  const body = { pings: pings.map(({ userId: _, ...ping }) => ping) };
  let isEnd: boolean;
  try {
    const answer = await apiPost<{ stopTracking?: boolean } | null>('/api/mobile/location/pings', body, {
      signal,
    });
    isEnd = answer?.stopTracking === true;
  } catch (error) {
    if (!(error instanceof ApiError && error.status === 409)) throw error;
    await endFor(userId);
    return;
  }
  await writeJson(LAST_SEND, { at: Date.now() });
  if (isEnd) return endFor(userId);
  const sent = new Set(pings.map(nameOf));
  await keepOnly((ping) => !sent.has(nameOf(ping)));
}

const nameOf = ({ userId, at, latitude, longitude }: LocationPing) =>
  [userId, at, latitude, longitude].join(' ');

/** When the service last wanted no more of a user's positions. */
const ends = new Map<string, number>();
const listeners = new Set<() => void>();

async function endFor(userId: string): Promise<void> {
  ends.set(userId, Date.now());
  for (const listener of listeners) listener();
  await stopTrackingUnless((target) => target !== null && target.userId !== userId);
  await keepOnly((ping) => ping.userId !== userId);
}

function watchEnds(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** When the service last ended the user's tracking, in milliseconds; whatever was read before is out of date. */
export const useTrackingEnd = (userId: string): number =>
  useSyncExternalStore(watchEnds, () => ends.get(userId) ?? 0);
