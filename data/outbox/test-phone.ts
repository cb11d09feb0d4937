import 'fake-indexeddb/auto';
import { vi } from 'vitest';
import type { TestMember } from '@/sandbox/testing';

/**
 * One phone for tests that run without a browser: its files and secrets outlive the app, its signal comes and
 * goes, and the app on it can end at any moment.
 */
export const phone = {
  hasSignal: true,
  /** Whether the phone itself notices that the signal is gone. */
  noticesLoss: true,
  /** What the app has asked of the service, in order; signing in and out left aside. */
  sent: [] as string[],
};

let run = 0;
let running: App | undefined;

export interface App {
  outbox: typeof import('.');
  supabase: typeof import('../backend')['supabase'];
  signIn(member: TestMember, businessId: string): Promise<void>;
}

export function installPhone(serviceUrl: string): void {
  vi.stubEnv('EXPO_PUBLIC_WEB_ORIGIN', serviceUrl);
  vi.stubEnv('EXPO_PUBLIC_BACKEND_URL', serviceUrl);
  const secrets = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => secrets.get(key) ?? null,
    setItem: (key: string, value: string) => secrets.set(key, value),
    removeItem: (key: string) => secrets.delete(key),
  });
  vi.stubGlobal('navigator', {
    get onLine() {
      return phone.hasSignal || !phone.noticesLoss;
    },
  });
  const realFetch = globalThis.fetch;
  vi.stubGlobal('fetch', async (input: string | URL, init: RequestInit = {}) => {
    const { protocol, pathname } = new URL(input);
    if (protocol !== 'http:') return realFetch(input, init);
    if (!phone.hasSignal) throw new TypeError('Network request failed');
    if (!pathname.startsWith('/auth/')) phone.sent.push(`${init.method ?? 'GET'} ${pathname}`);
    return realFetch(input, init);
  });
}

/** The requests of one run of the app: once that has ended, none leaves the phone, and no answer is heard. */
function requestsOf(own: number, request: typeof fetch): typeof fetch {
  const unlessEnded = async () => {
    if (own !== run) await new Promise(() => undefined);
  };
  return async (...asked) => {
    await unlessEnded();
    return request(...asked).finally(unlessEnded);
  };
}

/** Starts the app anew, as after its process ended: only what is stored on the phone is left. */
export async function startApp(): Promise<App> {
  running?.outbox.holdOutbox(true);
  run += 1;
  vi.resetModules();
  const own = run;
  vi.doMock('@/platform/upload-form', async (load) => {
    const parts = await load<typeof import('@/platform/upload-form')>();
    return { ...parts, request: requestsOf(own, parts.request) };
  });
  const [outbox, { supabase }] = await Promise.all([import('.'), import('../backend')]);
  await outbox.loadOutbox();
  running = {
    outbox,
    supabase,
    async signIn({ email, password, userId }, businessId) {
      const { error } = await supabase.auth.signInWithPassword({ email, password });
      if (error) throw error;
      outbox.setOutboxOwner({ userId, businessId });
    },
  };
  return running;
}

/** What the member sees in the outbox. */
export const waiting = () => running?.outbox.outboxSnapshot().map(({ kind, status }) => `${kind} ${status}`);

/** Moves the clock on, so that what waits for its next attempt falls due. */
export const letPass = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);

/** Waits until the check holds. */
export const soon = <Result>(check: () => Result) => vi.waitFor(check);
