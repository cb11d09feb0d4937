/*
 * Tells open WebSockets which kind of record has changed in the database, without sending the
 * record itself. A signed token is checked when a connection asks for the upgrade, and the
 * business in its claims is remembered for that socket. Each change in a listed table then goes to
 * the sockets of its business. Closing stops the database subscription before it cuts the sockets.
 */
import type { IncomingMessage, Server } from 'node:http';
import { WebSocketServer } from 'ws';
import type { Database } from './database';
import { createSigner } from './signer';

/**
 * Only the upgrade reads the token, so a socket already open stays open after these seconds.
 */
const TOKEN_SECONDS = 60;

/**
 * A change in a table that isn't listed here is passed over in silence.
 */
const ENTITIES = new Map([
  ['chat_channels', 'chat'],
  ['chat_channel_members', 'chat'],
  ['chat_messages', 'chat'],
  ['notifications', 'notification'],
  ['jobs', 'job'],
  ['job_notes', 'job_note'],
  ['time_entries', 'time_entry'],
  ['estimates', 'estimate'],
  ['invoices', 'invoice'],
]);

interface Listener {
  userId: string;
  businessId: string;
}

/** The socket that tells a business's phones which kind of record has changed; it carries no data. */
export interface Live {
  /** A token for one opening of the socket. */
  token(listener: Listener): string;
  /** Cuts the open sockets, of one business or of all. */
  drop(businessId?: string): void;
  close(): void;
}

export function createLive(server: Server, db: Database): Live {
  const tokens = createSigner<Listener>();
  const sockets = new WebSocketServer({ noServer: true });
  // Keyed weakly by socket, so a closed one needs no clearing away.
  const businessOf = new WeakMap<object, string>();

  server.on('upgrade', (request: IncomingMessage, connection, head) => {
    const url = new URL(request.url ?? '/', 'http://sandbox');
    const reading = tokens.read(url.searchParams.get('token') ?? '');
    if (url.pathname !== '/live' || reading.state !== 'good') {
      // An upgrade brings a bare connection and no response object, so the refusal is written out
      // as HTTP by hand.
      connection.end('HTTP/1.1 401 Unauthorized\r\nConnection: close\r\n\r\n');
      return;
    }
    const { businessId } = reading.claims;
    sockets.handleUpgrade(request, connection, head, (socket) => {
      businessOf.set(socket, businessId);
      // An 'error' event without a handler would be thrown and could end the process.
      socket.on('error', () => socket.terminate());
    });
  });

  function socketsOf(businessId?: string) {
    // Without a business id every open socket matches.
    return [...sockets.clients].filter((socket) => !businessId || businessOf.get(socket) === businessId);
  }

  const stopListening = db.onChange(({ table, businessId }) => {
    const entity = ENTITIES.get(table);
    if (!entity) return;
    const text = JSON.stringify({ type: 'changed', entity });
    for (const socket of socketsOf(businessId)) socket.send(text);
  });

  function drop(businessId?: string) {
    for (const socket of socketsOf(businessId)) socket.terminate();
  }

  return {
    token: (listener) => tokens.sign(listener, TOKEN_SECONDS),
    drop,
    close() {
      stopListening();
      drop();
    },
  };
}
