import type { IncomingMessage, Server, ServerResponse } from 'node:http';

const LOOPBACK = '127.0.0.1';

/** Listens on the wanted port, or the next one that is free, and gives it. */
export async function listen(server: Server, port: number): Promise<number> {
  for (let tried = port; ; tried++) {
    const taken = await new Promise<number | null>((resolve, reject) => {
      const fail = (error: NodeJS.ErrnoException) =>
        error.code === 'EADDRINUSE' ? resolve(null) : reject(error);
      server.once('error', fail);
      server.listen(tried, LOOPBACK, () => {
        server.off('error', fail);
        const address = server.address();
        resolve(typeof address === 'object' && address ? address.port : tried);
      });
    });
    if (taken !== null) return taken;
  }
}

export async function readRequest(incoming: IncomingMessage): Promise<Request> {
  const body = Buffer.concat(await Array.fromAsync<Buffer>(incoming));
  const headers = new Headers();
  for (const [name, value] of Object.entries(incoming.headers)) headers.set(name, String(value));
  // The host as the caller wrote it, so that links in the answer lead back here from a phone as well.
  return new Request(`http://${incoming.headers.host ?? LOOPBACK}${incoming.url}`, {
    method: incoming.method,
    headers,
    body: body.length > 0 ? body : null,
  });
}

export async function sendResponse(response: Response, outgoing: ServerResponse): Promise<void> {
  const body = Buffer.from(await response.arrayBuffer());
  outgoing.writeHead(response.status, Object.fromEntries(response.headers));
  outgoing.end(body);
}
