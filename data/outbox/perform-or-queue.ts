import { answerWithin } from '../answer-within';
import { ApiError } from '../api';
import { isOnline } from '../connectivity';
import { forgetFile, isKeptFile, keepFile } from '../file-store';
import { newOperationId } from '../operation-ids';
import { signedIn, stayOfMember } from '../session/signed-in';
import { drainOutbox, takeOut } from './drain';
import type { OperationKind, OperationPayloads, OutboxItem, WriteLabel } from './item';
import { performOperation, queriesTouchedBy } from './operations';
import { expectPosition, type Position, positionOf } from './position';
import { tellRefused } from './refusals';
import { afterFailure, afterRestart, isOffline, isUnanswered, needsNewSession } from './retry-rules';
import { checkSession } from './session-check';
import {
  editItem,
  editItems,
  findItem,
  hasQueue,
  isOwners,
  letGo,
  loadOutbox,
  outbox,
  ownerFields,
  refreshAfterWrite,
  removeItem,
  saveItems,
  takeInHand,
  tellListeners,
} from './store';
import { takeTurn } from './turn';

/** How long a write waits for the one before it, and for the phone to say whether it is online. */
const PATIENCE = 2500;

export interface Write<Kind extends OperationKind> extends WriteLabel {
  kind: Kind;
  payload: OperationPayloads[Kind];
  /** What is sent later when the write has to wait, if that differs. */
  queuedPayload?: OperationPayloads[Kind];
  /** Where the member is, for payloads that tell it: the write is on the phone before that is found. */
  position?: Promise<Position | null>;
  /** The id of an earlier attempt at the same write, which may have arrived. */
  id?: string;
  /** For how many milliseconds somebody stands there and waits: then it goes on as without a signal. */
  longest?: number;
}

/**
 * The one way to make a write that must survive a lost signal: at once when nothing waits and the phone is
 * online, else through the outbox. A refusal is thrown and leaves nothing behind. What shows the change is read again by
 * itself.
 */
export async function performOrQueue<Kind extends OperationKind>(
  write: Write<Kind>,
): Promise<{ queued: boolean }> {
  const {
    id = newOperationId(),
    kind,
    payload,
    queuedPayload = payload,
    position,
    longest,
    ...label
  } = write;
  const late = longest === undefined ? [] : [AbortSignal.timeout(longest)];
  const written = await writeDown({
    id,
    kind,
    payload: queuedPayload,
    ...label,
    ...ownerFields(),
    queuedAt: new Date().toISOString(),
    attempts: 0,
    nextAttemptAt: 0,
    status: 'queued',
  });
  if (position) expectPosition(id, position);

  const endTurn = await ownTurn();
  try {
    const found = endTurn && (await positionOf(id));
    const signal = AbortSignal.any([stayOfMember(), ...late]);
    if (endTurn && (await canGoNow(written.item))) {
      editItem(id, { status: 'sending' });
      await saveItems().catch(() => undefined);
      try {
        const now = { ...payload, ...found, ...copyOf(written.item) };
        await performOperation(kind, now, id, signal);
        await takeOut(written.item);
        letGo(id);
        await saveItems().catch(() => undefined);
        refreshAfterWrite(queriesTouchedBy(kind, write.jobId));
        return { queued: false };
      } catch (error) {
        // An ended session sends the member away to sign in, and what they wrote would be gone.
        const canWait = isUnanswered(error) || (written.item.ownerUserId && needsNewSession(error));
        if (!canWait) throw tellRefused(error, label);
        const { wait } = isOffline(error) || needsNewSession(error) ? { wait: 0 } : afterFailure(error, 1);
        editItem(id, { status: 'queued', attempts: wait ? 1 : 0, nextAttemptAt: wait && Date.now() + wait });
      }
    }
    await leaveWaiting(written);
    return { queued: true };
  } catch (error) {
    await strikeOut(written);
    // A colleague may have been faster, or has taken away what it was for.
    refreshAfterWrite(queriesTouchedBy(kind, write.jobId));
    throw error;
  } finally {
    endTurn?.();
  }
}

interface Written {
  item: OutboxItem;
  /** The copy of a photo that was made for this write. */
  copy?: string;
  /** Whether the phone had room for it. */
  isSafe: boolean;
}

/** The write is in the outbox file before anything else happens: a phone that dies doesn't lose it. */
async function writeDown(made: OutboxItem): Promise<Written> {
  const { clearings } = outbox;
  const copy = await copyPhoto(made.payload);
  await loadOutbox();
  if (clearings !== outbox.clearings) {
    // The member has signed out meanwhile, and nothing of theirs stays on the phone.
    if (copy) await forgetFile(copy);
    throw new ApiError(401, 'Signed out', { messageKey: 'mobile.errors.signedOut' });
  }
  const item = copy ? { ...made, payload: { ...made.payload, uri: copy } } : made;
  takeInHand(item.id);
  editItems((items) => [...items, item]);
  tellListeners();
  const isSafe = await saveItems().then(
    () => true,
    () => false,
  );
  return { item, copy, isSafe };
}

/** What is neither sent nor saved has failed, and must not be sent after all. */
async function leaveWaiting({ item, isSafe }: Written): Promise<void> {
  const stored = findItem(item.id);
  if (stored && !stored.ownerUserId) editItem(item.id, afterRestart(stored));
  letGo(item.id);
  const saving = saveItems();
  await (isSafe ? saving.catch(() => undefined) : saving);
  void drainOutbox();
}

async function strikeOut({ item, copy }: Written): Promise<void> {
  removeItem(item.id);
  letGo(item.id);
  if (copy) await forgetFile(copy);
  await saveItems().catch(() => undefined);
}

/** What ends the write's turn; nothing when others wait already or the one before takes too long. */
async function ownTurn(): Promise<(() => void) | undefined> {
  if (hasQueue()) return undefined;
  const turn = takeTurn();
  const endTurn = await answerWithin(PATIENCE, turn, undefined);
  if (!endTurn) void turn.then((end) => end());
  return endTurn;
}

async function canGoNow(item: OutboxItem): Promise<boolean> {
  const isReady = async () => (await isOnline()) && (await checkSession(item.ownerUserId)) === 'good';
  if (outbox.held || hasQueue() || !(await answerWithin(PATIENCE, isReady(), false))) return false;
  const isTheirs = isOwners(item) || (!signedIn() && !item.ownerUserId);
  return isTheirs && findItem(item.id) !== undefined;
}

/** The system may clear away what the camera left: a photo that may have to wait gets a copy of its own. */
async function copyPhoto(payload: OutboxItem['payload']): Promise<string | undefined> {
  if (!('uri' in payload) || isKeptFile(payload.uri)) return undefined;
  return keepFile(payload.uri, `photo-${Date.now()}-${payload.fileName}`).catch(() => undefined);
}

const copyOf = ({ payload }: OutboxItem) => ('uri' in payload ? { uri: payload.uri } : {});
