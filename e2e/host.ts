import { rm } from 'node:fs/promises';
import { startSandbox } from '@/sandbox/server';
import { expo, serviceAt } from '@/scripts/expo';
import { freePort } from '@/scripts/free-port';
import { serveApp } from '@/scripts/serve-app';

/** Runs beside the tests, as long as they do: the sandbox, and the app built for its address. */
async function main() {
  const sandbox = await startSandbox({ port: 54400, sample: true, testing: true });
  // Two runs at a time must not serve each other's build.
  const folder = `.cache/e2e-app-${sandbox.port}`;
  await expo(['export', '-p', 'web', '--output-dir', folder], { env: serviceAt(sandbox.url) });
  const port = await freePort(8200);
  await serveApp(folder, port);

  process.on('disconnect', async () => {
    await Promise.all([sandbox.close(), rm(folder, { recursive: true })]);
    process.exit();
  });
  process.send?.({ TAVREL_APP: `http://localhost:${port}`, TAVREL_SANDBOX: sandbox.url });
}

main().catch((error) => {
  console.error(error);
  process.exit(1);
});
