import { answerWithin } from '../answer-within';
import { isOnline } from '../connectivity';
import { isKeptFile, keepFile } from '../file-store';
import { newOperationId } from '../operation-ids';
import { drainOutbox } from './drain';
import {
  forgetFilesOf,
  type OperationKind,
  type OperationPayloads,
  type OutboxItem,
  type WriteLabel,
} from './item';
import { performOperation } from './operations';
import { isOffline, needsNewSession } from './retry-rules';
import {
  editItem,
  editItems,
  isOwners,
  letGo,
  loadOutbox,
  outbox,
  ownerFields,
  pendingCount,
  removeItem,
  saveItems,
  takeInHand,
} from './store';
import { takeTurn } from './turn';

/** How long a write waits for the one before it, and for the phone to say whether it is online. */
const PATIENCE = 2500;

export interface Write<Kind extends OperationKind> extends WriteLabel {
  kind: Kind;
  payload: OperationPayloads[Kind];
  /** What is sent later when the write has to wait, if that differs. */
  queuedPayload?: OperationPayloads[Kind];
}

/**
 * The one way to make a write that must survive a lost signal: at once when nothing waits and the phone is
 * online, else through the outbox. A refusal is thrown and leaves nothing behind.
 */
export async function performOrQueue<Kind extends OperationKind>(
  write: Write<Kind>,
): Promise<{ queued: boolean }> {
  const { kind, payload, queuedPayload = payload, ...label } = write;
  const item = await writeDown({
    id: newOperationId(),
    kind,
    payload: queuedPayload,
    ...label,
    ...ownerFields(),
    queuedAt: new Date().toISOString(),
    attempts: 0,
    nextAttemptAt: 0,
    status: 'queued',
  });
  const endTurn = await ownTurn();
  try {
    if (endTurn && (await canGoNow(item))) {
      editItem(item.id, { status: 'sending' });
      await saveItems().catch(() => undefined);
      try {
        await performOperation(kind, payload, item.id);
        await strikeOut(item);
        return { queued: false };
      } catch (error) {
        // An ended session sends the member away to sign in, and what they wrote would be gone.
        const canWait = isOffline(error) || (item.ownerUserId && needsNewSession(error));
        if (!canWait) {
          await strikeOut(item);
          throw error;
        }
        editItem(item.id, { status: 'queued' });
      }
    }
    letGo(item.id);
    await saveItems();
    void drainOutbox();
    return { queued: true };
  } finally {
    endTurn?.();
  }
}

/** The write is in the outbox file before anything else happens: a phone that dies doesn't lose it. */
async function writeDown(made: OutboxItem): Promise<OutboxItem> {
  const item = { ...made, payload: await withKeptPhoto(made.payload) };
  await loadOutbox();
  takeInHand(item.id);
  editItems((items) => [...items, item]);
  await saveItems().catch(() => undefined);
  return item;
}

async function strikeOut(item: OutboxItem): Promise<void> {
  await forgetFilesOf([item]);
  removeItem(item.id);
  letGo(item.id);
  await saveItems().catch(() => undefined);
}

/** What ends the write's turn; nothing when others wait already or the one before takes too long. */
async function ownTurn(): Promise<(() => void) | undefined> {
  if (pendingCount() > 0) return undefined;
  const turn = takeTurn();
  const endTurn = await answerWithin(PATIENCE, turn, undefined);
  if (!endTurn) void turn.then((end) => end());
  return endTurn;
}

async function canGoNow(item: OutboxItem): Promise<boolean> {
  const sameMember = isOwners(item) || (!outbox.owner && !item.ownerUserId);
  return sameMember && !outbox.held && pendingCount() === 0 && answerWithin(PATIENCE, isOnline(), false);
}

/** The system may clear away what the camera left: a photo that may have to wait gets a copy of its own. */
async function withKeptPhoto(payload: OutboxItem['payload']): Promise<OutboxItem['payload']> {
  if (!('uri' in payload) || isKeptFile(payload.uri)) return payload;
  const copy = keepFile(payload.uri, `photo-${Date.now()}-${payload.fileName}`);
  return { ...payload, uri: await copy.catch(() => payload.uri) };
}
