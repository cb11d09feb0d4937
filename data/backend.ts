import { createClient, isAuthApiError } from '@supabase/supabase-js';
import { watchAppState } from '@/platform/app-state';
import { BACKEND_KEY, BACKEND_URL } from './config';
import type { Database } from './database.types';
import { SESSION_KEY } from './secure-session-storage';
import { sessionStore, storedSession } from './stored-session';
import { timedFetch } from './timed-fetch';

const boundedFetch: typeof fetch = async (input, init) => {
  const url = input instanceof Request ? input.url : String(input);
  if (!/\/(rest|storage)\/v1\//.test(url)) return timedFetch(input, init);

  const token = new Headers(init?.headers).get('authorization')?.replace('Bearer ', '') ?? '';
  if (token === BACKEND_KEY) return refuseWithoutSession();
  const response = await timedFetch(input, init);
  if (response.status === 401) void renewRefusedSession(token);
  return response;
};

/**
 * The client falls back on the public key when it has no good token. The service would find no rows for it and
 * refuse writes for good, so such a request ends here: as a lost connection while the session only waits for
 * its renewal, else as a lapsed session.
 */
async function refuseWithoutSession(): Promise<Response> {
  if (await storedSession()) throw new TypeError('Network request failed');
  return new Response(JSON.stringify({ code: 'PGRST301', message: 'Signed out' }), { status: 401 });
}

/** The one backend client: tables, remote procedures, authentication and files. */
export const supabase = createClient<Database>(BACKEND_URL, BACKEND_KEY, {
  auth: {
    storage: sessionStore,
    storageKey: SESSION_KEY,
    autoRefreshToken: true,
    persistSession: true,
    detectSessionInUrl: false,
  },
  // The query cache and the outbox decide what is sent again.
  db: { retry: false },
  global: { fetch: boundedFetch },
});

watchAppState((active) => {
  void (active ? supabase.auth.startAutoRefresh() : supabase.auth.stopAutoRefresh());
});

let renewing: Promise<void> | undefined;
/** A token that such a renewal gave; when that one is refused too, another renewal wouldn't help. */
let renewedToken: string | undefined;

/**
 * For a token that the service refuses before its time: a renewal gives a good one, or shows that the session
 * was ended elsewhere. The client alone would keep such a session until its token's hour is over.
 */
export function renewRefusedSession(token: string): Promise<void> {
  renewing ??= renew(token).finally(() => {
    renewing = undefined;
  });
  return renewing;
}

async function renew(refused: string): Promise<void> {
  const isCurrent = async () => (await storedSession())?.access_token === refused;
  if (refused === renewedToken || !(await isCurrent())) return;
  const { data, error } = await supabase.auth.refreshSession();
  renewedToken = data.session?.access_token;
  if (isAuthApiError(error) && (await isCurrent())) await supabase.auth.signOut({ scope: 'local' });
}
