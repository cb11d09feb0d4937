import { keepPreviousData, useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { apiPost } from '@/data/api';
import { BACKEND_URL, WEB_ORIGIN } from '@/data/config';
import { readJson, writeJson } from '@/data/file-store';
import { useSession } from '@/data/session';
import { storedSession } from '@/data/session/stored-session';
import { timedFetch } from '@/data/timed-fetch';
import { device } from '@/platform/device';
import { HOUR_MS } from '@/rules';

export interface VersionCheckResult {
  /** A newer version is out. */
  available: boolean;
  /** The service no longer accepts this version. */
  required: boolean;
  current: string;
  latest: string;
  downloadUrl: string | null;
  /** The service has another backend by now than the one built into this app. */
  moved: boolean;
}

const VERSION_PATH = '/api/mobile/version';

/** Also the name of a file on phones in use: renaming it would give each of them a new id. */
const INSTALL_ID = 'install-id.json';

const answerShape = z.object({
  latest: z.string(),
  minimumSupported: z.string(),
  downloadUrl: z.string().nullish(),
  supabaseUrl: z.string().nullish(),
});

const current = device.appVersion ?? '0.0.0';

/** What the service says about this version of the app; null while it has said nothing. */
export function useVersionCheck(): VersionCheckResult | null {
  // Signing in empties the query cache; only a reader that is drawn again then goes on asking.
  useSession();
  const { data } = useQuery({
    queryKey: ['app-version'],
    queryFn: async () => answerShape.parse(await ((await storedSession()) ? report() : askSignedOut())),
    staleTime: HOUR_MS,
    retry: 1,
    placeholderData: keepPreviousData,
  });
  if (!data) return null;
  const { latest, minimumSupported, downloadUrl = null, supabaseUrl } = data;
  return {
    available: compareVersions(current, latest) < 0,
    required: compareVersions(current, minimumSupported) < 0,
    current,
    latest,
    downloadUrl,
    moved: serverMoved(BACKEND_URL, supabaseUrl),
  };
}

async function report(): Promise<unknown> {
  return apiPost(VERSION_PATH, {
    installId: await installId(),
    appVersion: current,
    buildNumber: device.buildNumber,
    osVersion: device.androidApiLevel === null ? null : String(device.androidApiLevel),
    deviceModel: device.model,
  });
}

export async function askSignedOut(): Promise<unknown> {
  const response = await timedFetch(`${WEB_ORIGIN.replace(/\/$/, '')}${VERSION_PATH}`);
  if (!response.ok) throw new Error(`Version check answered ${response.status}`);
  return response.json();
}

/** Tells this installation from others of the same member. */
export async function installId(): Promise<string> {
  const stored = await readJson<{ id?: string }>(INSTALL_ID);
  if (stored?.id) return stored.id;
  const id = `${Date.now().toString(36)}-${Math.floor(Math.random() * 1e9).toString(36)}`;
  await writeJson(INSTALL_ID, { id });
  return id;
}

const numbersOf = (version: string) => version.split('.').map((part) => Number.parseInt(part, 10) || 0);

/** −1 when `a` is the lower version, 1 when it is the higher one, 0 when they are the same. */
export function compareVersions(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [numbersOf(a), numbersOf(b)];
  for (let place = 0; place < Math.max(left.length, right.length); place++) {
    const difference = (left[place] ?? 0) - (right[place] ?? 0);
    if (difference !== 0) return difference < 0 ? -1 : 1;
  }
  return 0;
}

const plainUrl = (url: string) => url.trim().replace(/\/+$/, '').toLowerCase();

export function serverMoved(builtIn: string, inForce: string | null | undefined): boolean {
  return Boolean(builtIn && inForce) && plainUrl(builtIn) !== plainUrl(inForce ?? '');
}
