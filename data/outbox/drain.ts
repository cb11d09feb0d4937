import { isAuthRetryableFetchError } from '@supabase/supabase-js';
import { supabase } from '../backend';
import { reportError } from '../error-reports';
import { forgetFilesOf, type OutboxItem } from './item';
import { performOperation, queriesTouchedBy } from './operations';
import {
  afterFailure,
  failureText,
  isLapsedSession,
  isOffline,
  remainingWait,
  SHORT_WAIT,
} from './retry-rules';
import {
  allItems,
  editItem,
  findItem,
  isOwners,
  isSendable,
  loadOutbox,
  outbox,
  removeItem,
  saveItems,
} from './store';
import { inTurn } from './turn';

const SHORTEST_WAKE = 1000;

let running = false;
let wanted = false;
let wakeTimer: ReturnType<typeof setTimeout> | undefined;

/** Sends what is due, in order; asked again while it runs, it makes one more pass. */
export async function drainOutbox(): Promise<void> {
  if (outbox.held) return;
  wanted = true;
  if (running) return;
  running = true;
  try {
    while (wanted && !outbox.needsSignIn && !outbox.held) {
      wanted = false;
      await inTurn(makePass);
    }
  } catch (error) {
    reportError(error, { fromQueue: true });
  } finally {
    running = false;
    setWakeTimer();
  }
}

/** The signal is back, or the member asks: what pauses only because there was no signal is due at once. */
export async function drainNow(): Promise<void> {
  for (const item of await loadOutbox()) {
    if (isSendable(item) && remainingWait(item, Date.now()) <= SHORT_WAIT) {
      editItem(item.id, { nextAttemptAt: 0 });
    }
  }
  await drainOutbox();
}

/** Nothing overtakes the first item, so that one alone says when to go on. */
function setWakeTimer(): void {
  clearTimeout(wakeTimer);
  const next = allItems().find(isSendable);
  if (!next || outbox.held || outbox.needsSignIn) return;
  wakeTimer = setTimeout(drainOutbox, Math.max(remainingWait(next, Date.now()), SHORTEST_WAKE));
}

/** Goes once through the items that are there now; each is looked at anew when it comes up. */
async function makePass(): Promise<void> {
  const pass = { renewed: false };
  try {
    for (const { id } of await loadOutbox()) {
      const item = findItem(id);
      if (!item || !isSendable(item)) continue;
      if (outbox.held || remainingWait(item, Date.now()) > 0) break;
      if (!(await send(item, pass))) break;
    }
  } finally {
    await saveItems();
  }
}

/** Tells whether the pass goes on with the next item. */
async function send(item: OutboxItem, pass: { renewed: boolean }): Promise<boolean> {
  editItem(item.id, { status: 'sending' });
  // A full phone must not keep what it could get rid of by sending it.
  await saveItems().catch(() => undefined);
  try {
    // Somebody else may have signed in while the file was written.
    if (!isOwners(item)) return putBack(item, 0);
    await performOperation(item.kind, item.payload, item.id);
  } catch (error) {
    if (pass.renewed || !isLapsedSession(error)) return recordFailure(item, error);
    pass.renewed = true;
    const session = await renewSession(item.ownerUserId);
    if (session === 'refreshed') return send(item, pass);
    if (session === 'signed-out' && isOwners(item)) outbox.needsSignIn = true;
    return putBack(item, session === 'offline' ? SHORT_WAIT : 0);
  }
  await forgetFilesOf([item]);
  // The file learns of it together with the start of the next item, or at the end of the pass.
  removeItem(item.id);
  outbox.invalidate?.(queriesTouchedBy(item.kind, item.jobId) ?? []);
  return true;
}

/** The item waits again, and nothing counts against it. */
async function putBack(item: OutboxItem, wait: number): Promise<false> {
  editItem(item.id, { status: 'queued', nextAttemptAt: wait && Date.now() + wait });
  await saveItems();
  return false;
}

async function recordFailure(item: OutboxItem, error: unknown): Promise<boolean> {
  const attempts = item.attempts + 1;
  const { status, wait } = afterFailure(error, attempts);
  if (status !== 'queued') reportError(error, { fromQueue: true });
  const nextAttemptAt = wait && Date.now() + wait;
  editItem(item.id, { status, attempts, nextAttemptAt, error: failureText(error) });
  await saveItems();
  return status !== 'queued';
}

async function renewSession(userId: string | undefined): Promise<'refreshed' | 'offline' | 'signed-out'> {
  try {
    const { data, error } = await supabase.auth.refreshSession();
    if (error) throw error;
    return data.session?.user.id === userId ? 'refreshed' : 'signed-out';
  } catch (error) {
    return isOffline(error) || isAuthRetryableFetchError(error) ? 'offline' : 'signed-out';
  }
}
