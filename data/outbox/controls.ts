import type { QueryKey } from '@tanstack/react-query';
import { endWriting, type SignedIn, setSignedIn, signedIn } from '../session/signed-in';
import { drainOutbox } from './drain';
import { forgetFilesOf } from './item';
import { queriesTouchedBy } from './operations';
import { forgetSent } from './sent';
import {
  allItems,
  editItem,
  editItems,
  findItem,
  isLeftBy,
  loadOutbox,
  outbox,
  ownerFields,
  refreshAfterWrite,
  removeFile,
  removeItem,
  saveItems,
  tellListeners,
} from './store';

/** Sends a stopped item again; one without an owner becomes the signed-in member's. */
export async function retryItem(id: string): Promise<void> {
  await loadOutbox();
  editItem(id, { status: 'queued', attempts: 0, nextAttemptAt: 0, error: undefined, ...ownerFields() });
  // A full phone gets rid of it, too.
  await saveItems().finally(() => void drainOutbox());
}

export async function isInOutbox(id: string): Promise<boolean> {
  await loadOutbox();
  return findItem(id) !== undefined;
}

export async function discardItem(id: string): Promise<void> {
  await loadOutbox();
  const item = findItem(id);
  if (!item) return;
  removeItem(id);
  // The screens have shown what it would have done.
  refreshAfterWrite(queriesTouchedBy(item.kind, item.jobId));
  await forgetFilesOf([item]);
  await saveItems();
}

/** Drops all that is the user's, on its way or not; what other members of this phone have queued stays. */
export async function clearOutbox(userId: string): Promise<void> {
  const items = await loadOutbox();
  const isLeft = isLeftBy(userId);
  const left = items.filter(isLeft);
  outbox.clearings += 1;
  endWriting();
  editItems((all) => all.filter((item) => !isLeft(item)));
  try {
    await forgetFilesOf(left);
    await (allItems().length > 0 ? saveItems() : removeFile());
    await forgetSent(userId);
  } catch (error) {
    // A full phone may keep them signed in, and what they write from now on is theirs.
    setSignedIn(signedIn());
    throw error;
  }
}

/** Only the items of whoever is signed in are sent. */
export function setOutboxOwner(owner: SignedIn | null = null): void {
  outbox.needsSignIn = false;
  if (setSignedIn(owner)) tellListeners();
  if (owner) void drainOutbox();
}

/** The session is good again: on every sign-in and renewal. */
export function resumeOutbox(): void {
  if (outbox.needsSignIn) {
    outbox.needsSignIn = false;
    tellListeners();
  }
  void drainOutbox();
}

export const outboxNeedsSignIn = (): boolean => outbox.needsSignIn;

/** While held nothing new is sent; letting go starts nothing by itself. */
export function holdOutbox(held: boolean): void {
  outbox.held = held;
}

export function setOutboxInvalidator(invalidate: (keys: QueryKey[]) => void): void {
  outbox.invalidate = invalidate;
}
