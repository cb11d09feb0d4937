import { hashKey } from '@tanstack/react-query';
import { watchAppState } from '@/platform/app-state';
import { forgetFile, isKeptFile, keepFile } from './file-store';
import { keepValue } from './kept-value';
import { newOperationId } from './operation-ids';
import { isInOutbox, keepsFile } from './outbox';
import { withoutSent } from './without-sent';

/** What a member has begun to write and not sent yet. */
export interface StoredDraft {
  userId: string;
  record: string;
  value: unknown;
  /** What the form is empty with. */
  initial: unknown;
  /** What is on its way, and the name under which it arrives only once. */
  sending?: { id: string; value: unknown };
}

type Drafts = readonly StoredDraft[];

/** Who types fast must not write a file at every key. */
const SAVE_DELAY = 300;

export const drafts = keepValue<Drafts>('drafts', [], { saveDelay: SAVE_DELAY, afterRestart });

/** What had reached the outbox when the app ended is safe there, and would be sent twice from here. */
async function afterRestart(stored: Drafts): Promise<Drafts> {
  const left = await Promise.all(
    stored.map(async (draft) => {
      const isSafe = draft.sending && (await isInOutbox(draft.sending.id));
      return isSafe ? takeAway(draft) : draft;
    }),
  );
  return left.filter(holdsSomething);
}

export const isSame = (one: unknown, other: unknown) => hashKey([one]) === hashKey([other]);

export const holdsSomething = ({ value, initial, sending }: StoredDraft) =>
  sending !== undefined || !isSame(value, initial);

/** The draft without what was sent of it. */
export const takeAway = ({ sending, ...draft }: StoredDraft): StoredDraft =>
  sending ? { ...draft, value: withoutSent(draft.value, sending.value, draft.initial) } : draft;

/** Forgets the files that no draft holds any more, unless the outbox has taken them over. */
export function editDrafts(change: (all: Drafts) => Drafts): void {
  const before = filesIn(drafts.now());
  drafts.edit(change);
  const after = new Set(filesIn(drafts.now()));
  for (const file of before) if (!after.has(file) && !keepsFile(file)) void forgetFile(file);
}

function filesIn(value: unknown): string[] {
  if (typeof value === 'string') return isKeptFile(value) ? [value] : [];
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(filesIn) : [];
}

/** Copies a picked file for a draft; the copy goes when the draft no longer holds it. */
export async function keepForDraft<File extends { uri: string; name: string }>(file: File): Promise<File> {
  return { ...file, uri: await keepFile(file.uri, `draft-${newOperationId()}-${file.name}`) };
}

/** How many places hold something that the user has not sent, of all or of those whose names begin so. */
export async function countDrafts(userId: string, place = ''): Promise<number> {
  await drafts.load();
  return drafts.now().filter((draft) => draft.userId === userId && draft.record.startsWith(place)).length;
}

/** What was begun on a record goes with it: such places end in its id. */
export const forgetDraftsOn = (recordId: string): void =>
  editDrafts((all) => all.filter(({ record }) => !record.endsWith(`:${recordId}`)));

export async function forgetDrafts(userId: string): Promise<void> {
  await drafts.load();
  editDrafts((all) => all.filter((draft) => draft.userId !== userId));
  await drafts.save();
}

// The system may end an app that is not in front without a word.
watchAppState((active) => {
  if (!active) void drafts.save();
});
