import type { Permission } from '../device';
import type { Signal } from './signal';

/** What the modules need of the phone around them. */
export interface System {
  permission(name: Permission): {
    /** Whether the app has it. */
    read(): Promise<PermissionAnswer>;
    /** The same once the system has asked the member, unless they have allowed it before. */
    ask(): Promise<PermissionAnswer>;
  };
  isActive(): boolean;
  /** Opens another app over this one, which is in the front again when the work is done. */
  inOtherApp<Result>(work: () => Result): Promise<Result>;
  /** A question of the system's own, over the app; gives the label that the member pressed. */
  question(title: string): Promise<string>;
  /** What the system does by itself takes its time, wherever the app is. */
  wait(ms: number): Promise<void>;
  /** The app works on a task of the system's, and its timers run meanwhile also behind. */
  beginTask(id: string): void;
  finishTask(id: string): void;
  signal: Signal;
  launchLink(): string | null;
  /** The launch picture makes way for what the app shows. */
  uncover(): void;
  documents: string;
  cache: string;
  newId(): string;
  bytesOf(content: string | Uint8Array | ArrayBuffer): Buffer;
  hash(algorithm: string, text: string): string;
  fillRandomly(bytes: Uint8Array): void;
}

interface PermissionAnswer {
  status: 'granted' | 'denied' | 'undetermined';
  granted: boolean;
  canAskAgain: boolean;
  expires: 'never';
}
