import { createServer } from 'node:http';
import { BACKEND_KEY } from '@/data/config';
import { openApi } from './api';
import { READER_PAGE, showReader } from './api/reader-payments';
import { serviceTables } from './api/service-tables';
import { createAuth, type Visitor } from './auth';
import { type Caller, type Database, openDatabase } from './database';
import { createFaultList, type Faults } from './faults';
import { listen, readRequest, sendResponse } from './http';
import { createLive } from './live';
import { loadSample, type SignIn } from './sample';
import { createStorage, type Storage } from './storage';
import { handleTables } from './tables';
import { handleTesting } from './testing-door';

/** Where the app looks for the sandbox unless told otherwise. */
const DEFAULT_PORT = 54320;

const CORS = { 'access-control-allow-origin': '*', 'access-control-expose-headers': 'content-range' };
const PREFLIGHT = {
  ...CORS,
  'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE',
  'access-control-allow-headers':
    'authorization, apikey, content-type, accept, prefer, range, idempotency-key, accept-profile, ' +
    'content-profile, x-client-info, x-supabase-api-version, x-retry-count',
  'access-control-max-age': '7200',
};

interface SandboxOptions {
  /** The wanted port; when it is taken, the next free one. 0 takes any. */
  port?: number;
  /** Fills it with the sample business. */
  sample?: boolean;
  /** Opens /sandbox/query and /sandbox/faults, which have every right, to tests in other processes. */
  testing?: boolean;
}

export interface Sandbox {
  url: string;
  port: number;
  db: Database;
  storage: Storage;
  faults: Faults;
  /** The sample's people. */
  signIns: SignIn[];
  close(): Promise<void>;
}

export async function startSandbox(options: SandboxOptions = {}): Promise<Sandbox> {
  const db = await openDatabase();
  for (const statement of serviceTables) await db.query(statement);

  const server = createServer();
  const auth = createAuth(db, BACKEND_KEY);
  const storage = createStorage(db);
  const live = createLive(server, db);
  const api = openApi({ db, auth, storage, live });
  const harm = createFaultList();
  const faults: Faults = {
    add: async (fault) => harm.add(fault),
    clear: async () => harm.clear(),
    dropSockets: async (businessId) => live.drop(businessId),
    lapseTokens: auth.lapseTokens,
    endSessions: auth.endSessions,
  };
  const { signIns } = options.sample ? await loadSample(db, storage) : { signIns: [] };

  async function route(request: Request, visitor: Visitor): Promise<Response> {
    const { pathname } = new URL(request.url);
    if (pathname.startsWith('/api/mobile/')) return api(request);
    if (pathname.startsWith(READER_PAGE)) return showReader(request, db);
    const isStorage = pathname.startsWith('/storage/v1/');
    // A signed link is opened by image views and players, which send no headers.
    if (isStorage && request.method !== 'POST') return storage.handle(request, visitor);
    if (request.headers.get('apikey') !== BACKEND_KEY) return refuse('Invalid API key');
    if (pathname.startsWith('/auth/v1/')) return auth.handle(request);
    if (visitor.state === 'bad') return refuse('JWT could not be decoded', 'PGRST301');
    if (visitor.state === 'lapsed') return refuse('JWT expired', 'PGRST303');
    if (isStorage) return storage.handle(request, visitor);
    if (pathname.startsWith('/rest/v1/')) return handleTables(request, callerOf(visitor), db);
    return Response.json({ message: 'Not found' }, { status: 404 });
  }

  /** Null breaks the connection, as a lost signal does. */
  async function answer(request: Request): Promise<Response | null> {
    if (request.method === 'OPTIONS') return new Response(null, { status: 204, headers: PREFLIGHT });
    if (options.testing && new URL(request.url).pathname.startsWith('/sandbox/')) {
      return handleTesting(request, db, faults);
    }
    const visitor = auth.identify(request);
    const userId = visitor.state === 'signed-in' ? visitor.userId : undefined;
    const response = await harm.around(request, userId, () => route(request, visitor));
    for (const [name, value] of Object.entries(CORS)) response?.headers.set(name, value);
    return response;
  }

  server.on('request', async (incoming, outgoing) => {
    // When a kept connection breaks, a browser sends the request again by itself, and a planted fault would
    // be met twice: once by the app, once by nobody.
    if (options.testing) outgoing.shouldKeepAlive = false;
    try {
      const response = await answer(await readRequest(incoming));
      if (response) await sendResponse(response, outgoing);
      else incoming.socket.destroy();
    } catch (error) {
      // The phone hung up while it was still sending.
      if (incoming.errored) return;
      // A path with a broken percent sign.
      const status = error instanceof URIError ? 400 : 500;
      if (status === 500) console.error(`${incoming.method} ${incoming.url} failed`, error);
      await sendResponse(Response.json({ message: String(error) }, { status, headers: CORS }), outgoing);
    }
  });

  const port = await listen(server, options.port ?? DEFAULT_PORT);
  return {
    url: `http://127.0.0.1:${port}`,
    port,
    db,
    storage,
    faults,
    signIns,
    async close() {
      live.close();
      server.closeAllConnections();
      await new Promise((resolve) => server.close(resolve));
      await db.close();
    },
  };
}

function callerOf(visitor: Visitor): Caller {
  return visitor.state === 'signed-in' ? { role: 'authenticated', userId: visitor.userId } : { role: 'anon' };
}

function refuse(message: string, code?: string): Response {
  return Response.json({ code, message, details: null, hint: null }, { status: 401 });
}
