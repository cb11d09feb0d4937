import { spawnSync } from 'node:child_process';
import { startSandbox } from '@/sandbox/server';
import { freePort } from '@/scripts/free-port';
import { serveApp } from '@/scripts/serve-app';

const BUILD = '.cache/e2e-app';

/** Starts the sandbox, builds the app for its address and serves it, once for all tests. */
export default async function setUp() {
  const sandbox = await startSandbox({ port: await freePort(54400), sample: true, testing: true });
  const build = spawnSync('expo', ['export', '-p', 'web', '--output-dir', BUILD], {
    encoding: 'utf8',
    env: {
      ...process.env,
      CI: '1',
      EXPO_OFFLINE: '1',
      EXPO_NO_TELEMETRY: '1',
      EXPO_PUBLIC_WEB_ORIGIN: sandbox.url,
      EXPO_PUBLIC_BACKEND_URL: sandbox.url,
    },
  });
  if (build.status !== 0) throw new Error(`The app could not be built:\n${build.stdout}${build.stderr}`);
  const port = await freePort(8200);
  const app = await serveApp(BUILD, port);
  process.env.TAVREL_APP = `http://localhost:${port}`;
  process.env.TAVREL_SANDBOX = sandbox.url;
  return async () => {
    app.closeAllConnections();
    app.close();
    await sandbox.close();
  };
}
