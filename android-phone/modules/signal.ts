import { readFileSync } from 'node:fs';
import { inject } from 'vitest';
import WebSocket from 'ws';
import type { Device } from '../device';

export interface Answer {
  status: number;
  statusText: string;
  url: string;
  headers: [string, string][];
  body: Buffer;
}

export interface Request {
  answer: Promise<Answer>;
  cancel(): void;
}

const application = readFileSync(
  `${inject('nativeApp')}/src/main/java/app/tavrel/MainApplication.kt`,
  'utf8',
);

/**
 * A phone's network library sends a request again by itself when the connection breaks before the answer, unless
 * the native project forbids it. Here only a POST goes twice: others do no harm, and meet a planted fault once.
 */
const sendsOnce = /setOkHttpClientFactory[\s\S]*SentOnce\(/.test(application);

export type Signal = ReturnType<typeof createSignal>;

/** The phone's way to the network, while it has one. */
export function createSignal(device: Device) {
  const requests = new Set<AbortController>();
  const sockets = new Set<WebSocket>();
  let ended = false;

  function send(method: string, url: string, headers: [string, string][], body?: Buffer): Request {
    const abort = new AbortController();
    async function ask(): Promise<Answer> {
      requests.add(abort);
      try {
        if (!device.online) throw new Error('Unable to resolve host');
        const init = { method, headers, body: body && new Uint8Array(body), signal: abort.signal };
        const answer = await fetch(url, init).catch((error) => {
          if (method !== 'POST' || sendsOnce || abort.signal.aborted) throw error;
          return fetch(url, init);
        });
        return {
          status: answer.status,
          statusText: answer.statusText,
          url: answer.url,
          headers: [...answer.headers],
          body: Buffer.from(await answer.arrayBuffer()),
        };
      } finally {
        requests.delete(abort);
        // An app that has ended hears nothing more.
        if (ended) await new Promise(() => undefined);
      }
    }
    return { answer: ask(), cancel: () => abort.abort() };
  }

  function connect(url: string): WebSocket {
    const socket = new WebSocket(url);
    sockets.add(socket);
    socket.on('close', () => sockets.delete(socket));
    if (!device.online) setImmediate(() => socket.terminate());
    return socket;
  }

  /** Breaks off whatever is under way. */
  function cut() {
    for (const request of requests) request.abort();
    for (const socket of sockets) socket.terminate();
  }

  return {
    send,
    connect,
    cut,
    isQuiet: () => requests.size === 0,
    end() {
      ended = true;
      cut();
    },
  };
}
