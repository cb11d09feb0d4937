import type { QueryKey } from '@tanstack/react-query';
import { readJson, removeJson, writeJson } from '../file-store';
import { isRecord } from '../is-record';
import { signedIn, writingNow } from '../session/signed-in';
import { isWaiting, type OutboxItem } from './item';
import { afterRestart } from './retry-rules';

/** What holds for this run of the app only. */
export const outbox: {
  /** The session could not be renewed: nothing is sent until the member signs in again. */
  needsSignIn: boolean;
  held: boolean;
  /** How often it was emptied: what was being made ready meanwhile has to go, too. */
  clearings: number;
  invalidate?: (keys: QueryKey[]) => void;
} = { needsSignIn: false, held: false, clearings: 0 };

const DOCUMENT = 'outbox';
type Items = readonly OutboxItem[];
const NONE: Items = [];

/** Every member's items in the order of queueing. A change makes a new list, so lists can be compared. */
let items: Items = NONE;
let written: Items | undefined;
let loading: Promise<void> | undefined;

/** Gives all items; the file is read once. */
export async function loadOutbox(): Promise<Items> {
  loading ??= load();
  await loading;
  return items;
}

async function load(): Promise<void> {
  const stored = (await readJson(DOCUMENT, readItems)) ?? NONE;
  const found = stored.map(afterRestart);
  written = stored;
  items = found.some((item, place) => item !== stored[place]) ? found : stored;
  if (items !== written) await saveItems().catch(() => undefined);
  else tellListeners();
}

function readItems(value: unknown): Items {
  if (!Array.isArray(value)) throw new Error('The outbox file holds no list');
  return value.filter(isItem);
}

const isItem = (value: unknown): value is OutboxItem =>
  isRecord(value) && 'id' in value && 'kind' in value && isRecord(value.payload);

export const allItems = (): Items => items;

export const findItem = (id: string): OutboxItem | undefined => items.find((item) => item.id === id);

/** Changes the list in memory; `saveItems` brings it to the file. */
export function editItems(edit: (items: Items) => Items): void {
  items = edit(items);
}

export const editItem = (id: string, change: Partial<OutboxItem>): void =>
  editItems((all) => all.map((item) => (item.id === id ? { ...item, ...change } : item)));

export const removeItem = (id: string): void => editItems((all) => all.filter((item) => item.id !== id));

/** Writes the list if it has changed; the listeners are told whether that succeeds or not. */
export async function saveItems(): Promise<void> {
  const list = items;
  if (list === written) return;
  try {
    await writeJson(DOCUMENT, list, { critical: true });
    written = list;
  } finally {
    tellListeners();
  }
}

/** For a list without items: unlike a write, this needs no room on the phone. */
export async function removeFile(): Promise<void> {
  const list = items;
  await removeJson(DOCUMENT);
  written = list;
  tellListeners();
}

/** Reads again what the screens show of something that has been written, or that will not be. */
export const refreshAfterWrite = (keys: QueryKey[] = []): void => outbox.invalidate?.(keys);

/** Writes that are being tried at once: in the file from the start, but neither shown nor drained. */
const inHand = new Set<string>();

export const isInHand = ({ id }: OutboxItem): boolean => inHand.has(id);

export function takeInHand(id: string): void {
  inHand.add(id);
}

/** What is still in the outbox now waits like any other item. */
export function letGo(id: string): void {
  inHand.delete(id);
  tellListeners();
}

type Owned = Pick<OutboxItem, 'ownerUserId' | 'ownerBusinessId'>;

/** Marks an item as the member's who writes it. */
export function ownerFields(): Owned {
  const writer = writingNow();
  return writer ? { ownerUserId: writer.userId, ownerBusinessId: writer.businessId } : {};
}

export function isOwners({ ownerUserId, ownerBusinessId }: Owned): boolean {
  const member = signedIn();
  return member !== null && ownerUserId === member.userId && ownerBusinessId === member.businessId;
}

/** What the member sees, also of an early build that recorded no owner: what is on its way at once needs no word. */
const isVisible = (item: OutboxItem): boolean => !isInHand(item) && (!item.ownerUserId || isOwners(item));

/** What goes when the user signs out, whether they are still let in or not. */
export const isLeftBy =
  (userId: string) =>
  ({ ownerUserId }: Owned): boolean =>
    !ownerUserId || ownerUserId === userId;

/** What the drain may send, due or not. */
export const isSendable = (item: OutboxItem): boolean =>
  item.status === 'queued' && isOwners(item) && !isInHand(item);

/** Whether the member's next write has to stand in line. */
export const hasQueue = (): boolean =>
  items.some((item) => isWaiting(item) && isOwners(item) && !isInHand(item));

const listeners = new Set<() => void>();
let snapshot: Items = NONE;
let hasChanged = false;

export function tellListeners(): void {
  hasChanged = true;
  for (const listener of [...listeners]) listener();
}

export function subscribeToOutbox(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

/** The member's items: the same list until one of them changes, so that screens can compare. */
export function outboxSnapshot(): Items {
  if (hasChanged) {
    hasChanged = false;
    const visible = items.filter(isVisible);
    const isSame = visible.length === snapshot.length && visible.every((item, at) => item === snapshot[at]);
    if (!isSame) snapshot = visible.length > 0 ? visible : NONE;
  }
  return snapshot;
}

/** How much the user's signing out would delete. */
export const countLeftBy = (userId: string): number => items.filter(isLeftBy(userId)).length;
