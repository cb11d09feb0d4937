import type { Permission } from '../device';
import type { Signal } from './signal';

/** What the modules need of the phone around them. */
export interface System {
  /** Makes the member's answer to a question of the system. */
  askFor(permission: Permission): () => Promise<PermissionAnswer>;
  isActive(): boolean;
  /** Opens another app over this one, which is in the front again when the work is done. */
  inOtherApp<Result>(work: () => Result): Promise<Result>;
  signal: Signal;
  /** The link that started the app. */
  link?: string;
  documents: string;
  cache: string;
  newId(): string;
  bytesOf(content: string | Uint8Array | ArrayBuffer): Buffer;
  hash(algorithm: string, text: string): string;
  fillRandomly(bytes: Uint8Array): void;
}

interface PermissionAnswer {
  status: 'granted' | 'denied';
  granted: boolean;
  canAskAgain: boolean;
  expires: 'never';
}
