import { hashKey, type Query, type QueryClient, type QueryKey, useQueryClient } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { answerWithin } from '../answer-within';
import { REQUEST_LIMIT } from '../timed-fetch';
import { isWaiting, type OperationKind, type OperationPayloads, type OutboxItem } from './item';
import { queriesTouchedBy } from './operations';
import { sentWrites } from './sent';
import { allItems, isInHand, isOwners, subscribeToOutbox } from './store';

/** What was read last is saved by then. */
const SAVED_BY_THEN = 5000;

/**
 * What the member has written on the job and what the data as last read cannot know of, the oldest first: it
 * waits, is on its way, or was sent after that read had begun. Screens lay it over what they have read. What
 * was refused is not among it.
 */
export function useUnsentWrites<Kind extends OperationKind>(
  kind: Kind,
  jobId: string,
): OperationPayloads[Kind][] {
  const items = useSyncExternalStore(subscribeToOutbox, allItems);
  const late = useSentLate(kind, jobId);
  return [...late, ...payloadsOf(kind, jobId, items.filter(isNotRefused))];
}

/** What the member has written on the job and is on its way or waits, also from a page they have left, the oldest first. */
export function useGoingWrites<Kind extends OperationKind>(kind: Kind, jobId: string) {
  const items = useSyncExternalStore(subscribeToOutbox, allItems);
  return payloadsOf(kind, jobId, items.filter(isWaiting));
}

/** What the member has written on the job and the service has refused, the oldest first. */
export function useRefused<Kind extends OperationKind>(kind: Kind, jobId: string) {
  const items = useSyncExternalStore(subscribeToOutbox, allItems);
  return ownOf(kind, jobId, items).filter((item) => !isNotRefused(item));
}

/** What the member has written on the job and the service got after the data as last read was asked for. */
export function useSentLate<Kind extends OperationKind>(
  kind: Kind,
  jobId: string,
): OperationPayloads[Kind][] {
  const [queryKey] = queriesTouchedBy(kind, jobId);
  const client = useQueryClient();
  const queryHash = queryKey ? hashKey(queryKey) : '';
  const readBegan = useSyncExternalStore(
    (listener) => client.getQueryCache().subscribe(listener),
    () => readsOf(client)(queryHash),
  );
  const items = useSyncExternalStore(subscribeToOutbox, allItems);
  const sent = useSyncExternalStore(sentWrites.subscribe, sentWrites.now);
  const late = sent.filter(({ id, sentAt }) => sentAt > readBegan && !items.some((item) => item.id === id));
  return payloadsOf(kind, jobId, late);
}

const payloadsOf = <Kind extends OperationKind>(kind: Kind, jobId: string, writes: readonly Written[]) =>
  ownOf(kind, jobId, writes).map(({ payload }) => payload);

const ownOf = <Kind extends OperationKind, Write extends Written>(
  kind: Kind,
  jobId: string,
  writes: readonly Write[],
) => writes.filter((write) => isOwners(write) && write.jobId === jobId).filter(isOf(kind));

/** How long a write that is on its way may take to arrive before it counts as waiting. */
const ARRIVAL = 5000;

/** How many writes of the kind the service lacks, once those that are on their way have arrived or wait. */
export async function countUnsentWrites<Kind extends OperationKind>(
  kind: Kind,
  isWanted: (payload: OperationPayloads[Kind]) => boolean,
): Promise<number> {
  const isOfKind = isOf(kind);
  const unsent = () =>
    allItems().filter(
      (item) => isOwners(item) && isNotRefused(item) && isOfKind(item) && isWanted(item.payload),
    );
  let stop: (() => void) | undefined;
  const settled = new Promise<void>((resolve) => {
    const look = () => {
      if (!unsent().some(({ status }) => status === 'sending') && !unsent().some(isInHand)) resolve();
    };
    stop = subscribeToOutbox(look);
    look();
  });
  await answerWithin(ARRIVAL, settled, undefined);
  stop?.();
  return unsent().length;
}

const isNotRefused = ({ status }: OutboxItem) =>
  status === 'queued' || status === 'sending' || status === 'needs-review';

type Written = Pick<OutboxItem, 'kind' | 'payload' | 'jobId' | 'ownerUserId' | 'ownerBusinessId'>;

const isOf =
  <Kind extends OperationKind>(kind: Kind) =>
  <Write extends Written>(write: Write): write is Write & { kind: Kind; payload: OperationPayloads[Kind] } =>
    write.kind === kind;

type ReadBegan = (queryHash: string) => number;

const watched = new WeakMap<QueryClient, ReadBegan>();

/** Tells when the read began that gave the data of a query. */
function readsOf(client: QueryClient): ReadBegan {
  const known = watched.get(client) ?? watchReads(client);
  watched.set(client, known);
  return known;
}

function watchReads(client: QueryClient): ReadBegan {
  const running = new WeakMap<Query, number>();
  const shown = new WeakMap<Query, number>();
  const cache = client.getQueryCache();
  cache.subscribe((event) => {
    if (event.type !== 'updated') return;
    const { action, query } = event;
    if (action.type === 'fetch') running.set(query, Date.now());
    const began = running.get(query);
    if (action.type !== 'success' || action.manual || began === undefined) return;
    shown.set(query, began);
    setTimeout(forgetRead, SAVED_BY_THEN, query.queryKey, began);
  });
  return (queryHash) => {
    const query = cache.get(queryHash);
    // Of what an earlier run has read only the end is known.
    return query ? (shown.get(query) ?? query.state.dataUpdatedAt - REQUEST_LIMIT) : 0;
  };
}

function forgetRead([dataSet, jobId]: QueryKey, began: number): void {
  const isRead = ({ kind, jobId: ofJob, sentAt }: (typeof all)[number]) =>
    sentAt <= began && ofJob === jobId && queriesTouchedBy(kind, ofJob)?.[0]?.[0] === dataSet;
  const all = sentWrites.now();
  if (all.some(isRead)) sentWrites.edit((writes) => writes.filter((write) => !isRead(write)));
}
