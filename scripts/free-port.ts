import { createServer } from 'node:net';

/** Ports this far above the given ones are held, so that two starts at the same moment never get the same. */
const CLAIM = 10_000;

/** The first port from `start` on that nobody listens on; it is this process's until it ends. */
export async function freePort(start: number): Promise<number> {
  for (let port = start; port < start + 200; port++) {
    const release = await hold(port + CLAIM);
    if (!release) continue;
    const probe = await hold(port);
    if (probe) {
      await probe();
      return port;
    }
    await release();
  }
  throw new Error(`No free port between ${start} and ${start + 200}.`);
}

/** Listens on the port without keeping the process alive, and gives what ends it; null when it is taken. */
function hold(port: number): Promise<(() => Promise<void>) | null> {
  return new Promise((resolve) => {
    const server = createServer().unref();
    server.once('error', () => resolve(null));
    server.listen(port, '127.0.0.1', () =>
      resolve(() => new Promise((closed) => server.close(() => closed()))),
    );
  });
}
