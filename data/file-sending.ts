import { useEffect, useSyncExternalStore } from 'react';
import {
  type Destination,
  dropFile,
  type PickedFile,
  type SendingFile,
  sendFile,
  sendFileAgain,
  sendingFiles,
  sendWaitingFiles,
} from './sending-files';
import { useSession } from './session';

export type { PickedFile, SendingFile };

/** Files are slow, most of all on the way up from a cellar. */
const LIMIT = 120_000;

interface FileSendingOptions extends Omit<Destination, 'fields' | 'limit' | 'makes'> {
  /** Names the place: the form and its record, such as `job-attachments:` and the job's id. */
  record: string;
  limit?: number;
  /** What comes of a file that must not arrive twice. */
  makes?: (file: PickedFile, fields: Record<string, string>) => Destination['makes'];
}

export interface FileSending {
  /** What the member has picked here and the service has not got, the oldest first. */
  files: SendingFile[];
  /**
   * Keeps the file and sends it in its turn, also when the page is left or the app ends; the next can be picked
   * meanwhile. Tells in the end whether it has arrived, and earlier that a draft may let go of the file.
   */
  send: (file: PickedFile, fields?: Record<string, string>, onKept?: () => void) => Promise<boolean>;
  tryAgain: (id: string) => void;
  drop: (id: string) => void;
}

/** What the member has picked at a place and the service has not got. */
export function useUnsentFiles(record: string): Omit<FileSending, 'send'> {
  const userId = useSession().session?.user.id ?? '';
  const all = useSyncExternalStore(sendingFiles.subscribe, sendingFiles.now);
  // The member may be back after their session had ended.
  useEffect(() => void sendWaitingFiles(), []);
  return {
    files: all.filter((file) => file.userId === userId && file.record === record),
    tryAgain: (id) => void sendFileAgain(id),
    drop: (id) => void dropFile(id),
  };
}

/** Sends files that don't wait for a signal in the outbox. One that fails stays with its error. */
export function useFileSending({ record, limit = LIMIT, makes, ...to }: FileSendingOptions): FileSending {
  const userId = useSession().session?.user.id ?? '';
  return {
    ...useUnsentFiles(record),
    send: (file, fields = {}, onKept) =>
      sendFile(file, { userId, record, to: { ...to, limit, fields, makes: makes?.(file, fields) } }, onKept),
  };
}
