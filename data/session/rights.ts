import { answerWithin } from '../answer-within';
import { failure } from '../api-error';

interface Rights {
  /** What the member may do by the last lookup; absent while there is no member. */
  held: () => unknown;
  /** The lookup that is under way. */
  lookup: () => Promise<unknown> | undefined;
  lookAgain: () => void;
}

let rights: Rights | undefined;

/** For whoever keeps the session. */
export function keepRights(kept: Rights): void {
  rights = kept;
}

/** Has the member's rights looked up again: nothing else tells a phone in use that an owner has changed them. */
export const doubtRights = (): void => rights?.lookAgain();

/** How much longer a read may take because of a lookup. */
const PATIENCE = 1000;

/**
 * The service gives no rows to who may not see them. What was read while the rights changed doesn't count, so that
 * it never looks like zero.
 */
export async function withSameRights<Data>(read: () => Data | Promise<Data>): Promise<Data> {
  const known = rights;
  const before = known?.held();
  const data = await read();
  const lookup = known?.lookup();
  if (lookup) await answerWithin(PATIENCE, lookup, undefined);
  if (before && before !== known?.held()) throw failure(403, 'common.noPagePermission');
  return data;
}
