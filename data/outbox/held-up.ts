import type { OutboxItem } from './item';

/** The items without the one that was sent, which those that were held up before it learn of. */
export function afterSending(items: readonly OutboxItem[], sent: OutboxItem): OutboxItem[] {
  const place = items.findIndex(({ id }) => id === sent.id);
  const replaced = targetOf(sent);
  return items.flatMap((item, at) => {
    if (item.id === sent.id) return [];
    if (at > place) return [item];
    // Sent again one day, it would bring back what the member has changed since.
    const isReplaced = replaced !== undefined && replaced === targetOf(item) && canBeSentAgain(item);
    return isReplaced ? [] : [afterTap(item, sent)];
  });
}

/** What was not allowed stays, for the member to know. */
const canBeSentAgain = ({ status }: OutboxItem) => status !== 'not-allowed';

/** What the member has set with the write, and sets anew with the next one of the same name. */
function targetOf({ ownerUserId, payload }: OutboxItem): string | undefined {
  const named = (...names: string[]) => [ownerUserId, ...names].join(' ');
  if ('stageKey' in payload) return named(payload.jobId, 'stage');
  if ('signatureData' in payload) return named(payload.jobId, payload.role);
  if ('checklistId' in payload)
    return named(payload.checklistId, payload.itemId, ...Object.keys(payload.patch));
  if ('formId' in payload) return named(payload.formId, payload.fieldId, ...Object.keys(payload.patch));
  return undefined;
}

const tapOf = ({ payload, queuedAt }: OutboxItem) =>
  'teamMemberId' in payload ? { ...payload, at: payload.at ?? queuedAt } : undefined;

/** A tap on the clock that is sent again one day must leave alone what a later one has begun. */
function afterTap(item: OutboxItem, sent: OutboxItem): OutboxItem {
  const [held, later] = [tapOf(item), tapOf(sent)];
  if (!later || held?.teamMemberId !== later.teamMemberId) return item;
  const begun = [...(held.since?.begun ?? []), ...(sent.kind === 'time-switch' ? [sent.id] : [])];
  const first = held.since && held.since.at < later.at ? held.since.at : later.at;
  return { ...item, payload: { ...held, since: { at: first, begun } } };
}
