import type { QueryKey } from '@tanstack/react-query';
import { drainOutbox } from './drain';
import { forgetFilesOf } from './item';
import {
  editItem,
  editItems,
  findItem,
  isVisible,
  loadOutbox,
  type OutboxOwner,
  outbox,
  ownerFields,
  removeItem,
  saveItems,
  tellListeners,
} from './store';

/** Sends a stopped item again; one without an owner becomes the signed-in member's. */
export async function retryItem(id: string): Promise<void> {
  await loadOutbox();
  editItem(id, { status: 'queued', attempts: 0, nextAttemptAt: 0, error: undefined, ...ownerFields() });
  await saveItems();
  void drainOutbox();
}

export async function discardItem(id: string): Promise<void> {
  await loadOutbox();
  const item = findItem(id);
  if (item) await forgetFilesOf([item]);
  removeItem(id);
  await saveItems();
}

/** Drops all that the member sees; what other members of this phone have queued stays. */
export async function clearOutbox(): Promise<void> {
  const items = await loadOutbox();
  await forgetFilesOf(items.filter(isVisible));
  editItems((all) => all.filter((item) => !isVisible(item)));
  await saveItems();
}

export function setOutboxOwner(owner: OutboxOwner | null | undefined): void {
  const before = outbox.owner;
  outbox.owner = owner ?? null;
  outbox.needsSignIn = false;
  if (before?.userId !== owner?.userId || before?.businessId !== owner?.businessId) tellListeners();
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
