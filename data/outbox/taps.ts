import type { OutboxItem } from './item';

const tapOf = ({ payload, queuedAt }: OutboxItem) =>
  'teamMemberId' in payload ? { ...payload, at: payload.at ?? queuedAt } : undefined;

/**
 * The items without the one that was sent. Taps on the clock that were held up before it learn of it: sent
 * again one day, they must leave alone what it has begun.
 */
export function withoutSent(items: readonly OutboxItem[], sent: OutboxItem): OutboxItem[] {
  const place = items.findIndex(({ id }) => id === sent.id);
  const later = tapOf(sent);
  return items.flatMap((item, at) => {
    if (item.id === sent.id) return [];
    const held = at < place ? tapOf(item) : undefined;
    if (!later || held?.teamMemberId !== later.teamMemberId) return [item];
    const begun = [...(held.since?.begun ?? []), ...(sent.kind === 'time-switch' ? [sent.id] : [])];
    const first = held.since && held.since.at < later.at ? held.since.at : later.at;
    return [{ ...item, payload: { ...held, since: { at: first, begun } } }];
  });
}
