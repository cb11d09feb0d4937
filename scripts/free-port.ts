import { createServer } from 'node:net';

/** The first port from `start` on that nobody listens on. */
export async function freePort(start: number): Promise<number> {
  for (let port = start; port < start + 200; port++) if (await isFree(port)) return port;
  throw new Error(`No free port between ${start} and ${start + 200}.`);
}

function isFree(port: number): Promise<boolean> {
  return new Promise((resolve) => {
    const server = createServer();
    server.once('error', () => resolve(false));
    server.listen(port, '127.0.0.1', () => server.close(() => resolve(true)));
  });
}
