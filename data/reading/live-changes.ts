import type { QueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';
import { appIsActive, watchAppState } from '@/platform/app-state';
import { apiGet } from '../api';
import { LIVE_ENDPOINT } from '../config';
import { type Change, touchedBy } from './data-sets';
import { refreshTogether } from './refresh-together';

/** What the service calls a change of each table. */
const ENTITY_OF_TABLE = new Map([
  ['chat_messages', 'chat'],
  ['notifications', 'notification'],
  ['jobs', 'job'],
  ['job_notes', 'job_note'],
  ['time_entries', 'time_entry'],
  ['estimates', 'estimate'],
  ['invoices', 'invoice'],
]);

const FIRST_RETRY = 1000;
const LONGEST_RETRY = 30_000;
const RENEW_AFTER = 240_000;

type Timer = ReturnType<typeof setTimeout>;

const listeners = new Map<string, Set<() => void>>();
let hasMember = false;
let socket: WebSocket | undefined;
/** The attempt to open a socket that is under way; one that was overtaken opens none. */
let attempt: object | undefined;
let renewal: Timer | undefined;
let retry: Timer | undefined;
let retryDelay = FIRST_RETRY;
/** Whether the member's screens may show what changed while no socket could tell. */
let hasMissed = false;
let inFront = appIsActive();
let stopWatching: (() => void) | undefined;

const isWanted = () => LIVE_ENDPOINT !== '' && hasMember && inFront && listeners.size > 0;

async function connect(): Promise<void> {
  if (socket || attempt || retry || !isWanted()) return;
  const current = {};
  attempt = current;
  try {
    const { token } = await apiGet<{ token: string }>('/api/mobile/ws-token');
    if (attempt === current) open(new WebSocket(`${LIVE_ENDPOINT}?token=${encodeURIComponent(token)}`));
  } catch {
    if (attempt === current) retryLater();
  }
  if (attempt === current) attempt = undefined;
}

function open(opened: WebSocket) {
  socket = opened;
  opened.onopen = () => {
    retryDelay = FIRST_RETRY;
    if (hasMissed) for (const entity of listeners.keys()) announce(entity);
    hasMissed = true;
  };
  opened.onmessage = ({ data }) => announce(changedEntity(data));
  opened.onclose = () => {
    if (socket !== opened) return;
    disconnect();
    retryLater();
  };
  renewal = setTimeout(reconnect, RENEW_AFTER);
}

/** Lets go of the socket first, so that its closing counts as ours. */
function disconnect() {
  clearTimeout(renewal);
  clearTimeout(retry);
  retry = undefined;
  attempt = undefined;
  const closing = socket;
  socket = undefined;
  closing?.close();
}

function reconnect() {
  disconnect();
  void connect();
}

function retryLater() {
  hasMissed = true;
  if (!isWanted()) return;
  retry = setTimeout(() => {
    retry = undefined;
    void connect();
  }, retryDelay);
  retryDelay = Math.min(retryDelay * 2, LONGEST_RETRY);
}

function announce(entity: string) {
  for (const listener of [...(listeners.get(entity) ?? [])]) listener();
}

/** What the message says has changed; empty when it says nothing of the kind. */
function changedEntity(text: unknown): string {
  try {
    const message = JSON.parse(String(text));
    return message?.type === 'changed' ? String(message.entity) : '';
  } catch {
    return '';
  }
}

function followAppState(active: boolean) {
  if (active === inFront) return;
  inFront = active;
  if (active) void connect();
  else disconnect();
}

function subscribe(entity: string, listener: () => void): () => void {
  listeners.set(entity, (listeners.get(entity) ?? new Set()).add(listener));
  if (!stopWatching) {
    inFront = appIsActive();
    stopWatching = watchAppState(followAppState);
  }
  void connect();

  return () => {
    const others = listeners.get(entity);
    others?.delete(listener);
    if (others?.size === 0) listeners.delete(entity);
    if (listeners.size > 0) return;
    disconnect();
    stopWatching?.();
    stopWatching = undefined;
  };
}

/** The socket is one member's: another one needs a socket of their own, and nobody else gets any. */
export function setLiveMember(isThere: boolean): void {
  hasMember = isThere;
  hasMissed = false;
  reconnect();
}

/** Calls back whenever a record of the table has changed anywhere in the business. */
export function useRealtimeTable(table: string, _event: string, callback: () => void, enabled = true): void {
  const changed = useEffectEvent(callback);
  useEffect(() => {
    const entity = ENTITY_OF_TABLE.get(table);
    if (enabled && entity) return subscribe(entity, () => changed());
  }, [table, enabled]);
}

/** Refreshes what the screens show when others change it. */
export function useLiveUpdates(client: QueryClient): void {
  const refresh = (change: Change) => () => refreshTogether(client, touchedBy(change));
  useRealtimeTable('jobs', '*', refresh('job'));
  useRealtimeTable('job_notes', '*', refresh('job-note'));
  useRealtimeTable('time_entries', '*', refresh('time'));
  useRealtimeTable('estimates', '*', refresh('estimate'));
  useRealtimeTable('invoices', '*', refresh('invoice'));
  useRealtimeTable('notifications', '*', refresh('notification'));
}
