import { execFile } from 'node:child_process';
import { rm } from 'node:fs/promises';
import { promisify } from 'node:util';
import { startSandbox } from '@/sandbox/server';
import { freePort } from '@/scripts/free-port';
import { serveApp } from '@/scripts/serve-app';

/** Runs beside the tests, as long as they do: the sandbox, and the app built for its address. */
async function main() {
  const sandbox = await startSandbox({ port: 54400, sample: true, testing: true });
  // Two runs at a time must not serve each other's build.
  const folder = `.cache/e2e-app-${sandbox.port}`;
  await buildApp(sandbox.url, folder);
  const port = await freePort(8200);
  await serveApp(folder, port);

  process.on('disconnect', async () => {
    await Promise.all([sandbox.close(), rm(folder, { recursive: true })]);
    process.exit();
  });
  process.send?.({ TAVREL_APP: `http://localhost:${port}`, TAVREL_SANDBOX: sandbox.url });
}

async function buildApp(service: string, folder: string): Promise<void> {
  await promisify(execFile)('expo', ['export', '-p', 'web', '--output-dir', folder], {
    env: {
      ...process.env,
      CI: '1',
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      EXPO_PUBLIC_WEB_ORIGIN: service,
      EXPO_PUBLIC_BACKEND_URL: service,
    },
  });
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
