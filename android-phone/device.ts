import settings from '@/app.json';

export type Permission =
  'ACCESS_FINE_LOCATION' | 'ACCESS_BACKGROUND_LOCATION' | 'CAMERA' | 'POST_NOTIFICATIONS' | 'RECORD_AUDIO';

/** A picture, a video or a document that lies on the phone outside the app. */
export interface Item {
  name: string;
  type: string;
  bytes: Uint8Array;
  width?: number;
  height?: number;
}

export interface Notice {
  /** A later one of the same id takes its place. */
  id: string;
  sentAt?: number;
  title?: string;
  body?: string;
  data: Record<string, unknown>;
  channel?: string;
  sticky: boolean;
}

export interface Position {
  latitude: number;
  longitude: number;
  accuracy: number;
}

/** The app's private areas. */
export const APP_FOLDER = '/data/user/0/app.tavrel';

/** The phone itself: all that is still there when the app has ended. */
export interface Device {
  /** By path; a folder has no contents. */
  files: Map<string, Buffer | null>;
  secrets: Map<string, string>;
  /** How long after the app's start the key store refuses whatever it is asked. */
  keyStoreBusyMs: number;
  online: boolean;
  /** How far the phone's clock is from the right time. */
  clockAheadMs: number;
  position: Position;
  /** How well the phone may tell where it is. */
  locating: 'exact' | 'rough' | 'off';
  /** What the member has let the app do. */
  allowed: Set<Permission>;
  /** What they don't allow when the system asks. */
  refused: Set<Permission>;
  /** How often they didn't; after the second time the system asks no more. */
  refusals: Map<Permission, number>;
  /** Whether whoever holds the phone is its owner. */
  heldByOwner: boolean;
  /** What the member will photograph, choose or pick next; nothing means that they leave without. */
  nextItems: Item[];
  /** Whether they stay in the other app that this one has opened. */
  isElsewhere: boolean;
  /** Taken with the camera while the system had ended the app. */
  unclaimedItems: Item[];
  shade: Map<string, Notice>;
  /** The notice whose tap started the app; the system repeats it with each start after it ended the app. */
  tapped: Notice | null;
  /** Tasks of the app that the system runs, also when the app isn't open. */
  tasks: Map<string, object>;
  printed: object[];
  clipboard: string;
  /** The colour of the system's buttons below the app; at first it goes with the phone's own look. */
  buttons: 'light' | 'dark';
}

export function newDevice(): Device {
  const folders = ['/', '/data', '/data/user', '/data/user/0', APP_FOLDER];
  return {
    files: new Map([...folders, `${APP_FOLDER}/files`, `${APP_FOLDER}/cache`].map((path) => [path, null])),
    secrets: new Map(),
    keyStoreBusyMs: 0,
    online: true,
    clockAheadMs: 0,
    position: { latitude: 51.4816, longitude: -0.1263, accuracy: 12 },
    locating: 'exact',
    allowed: new Set(),
    refused: new Set(),
    refusals: new Map(),
    heldByOwner: true,
    nextItems: [],
    isElsewhere: false,
    unclaimedItems: [],
    shade: new Map(),
    tapped: null,
    tasks: new Map(),
    printed: [],
    clipboard: '',
    buttons: 'dark',
  };
}

/** A permission that the manifest leaves out is refused without a question. */
export const inManifest = (permission: Permission): boolean =>
  !settings.expo.android.blockedPermissions.includes(`android.permission.${permission}`);
