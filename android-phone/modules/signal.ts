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

export interface UploadOptions {
  httpMethod: string;
  /** 1 sends a form, 0 the bare file. */
  uploadType: number;
  headers?: Record<string, string>;
  fieldName?: string;
  mimeType?: string;
  parameters?: Record<string, string>;
}

export type Signal = ReturnType<typeof createSignal>;

/** The phone's way to the network, while it has one. */
export function createSignal(device: Device) {
  const requests = new Set<AbortController>();
  const sockets = new Set<WebSocket>();
  let ended = false;

  function send(method: string, url: string, headers: [string, string][], body?: Buffer | FormData): Request {
    const abort = new AbortController();
    async function ask(): Promise<Answer> {
      requests.add(abort);
      try {
        if (!device.online) throw new Error('Unable to resolve host');
        const content = Buffer.isBuffer(body) ? new Uint8Array(body) : body;
        const answer = await fetch(url, { method, headers, body: content, signal: abort.signal });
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

  function sendFile(url: string, file: { name: string; content: Buffer }, options: UploadOptions): Request {
    const headers = Object.entries(options.headers ?? {});
    if (options.uploadType !== 1) return send(options.httpMethod, url, headers, file.content);
    const form = new FormData();
    for (const [name, value] of Object.entries(options.parameters ?? {})) form.append(name, value);
    const type = options.mimeType ?? 'application/octet-stream';
    form.append(
      options.fieldName ?? file.name,
      new Blob([new Uint8Array(file.content)], { type }),
      file.name,
    );
    return send(options.httpMethod, url, headers, form);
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
    sendFile,
    connect,
    cut,
    isQuiet: () => requests.size === 0,
    end() {
      ended = true;
      cut();
    },
  };
}
