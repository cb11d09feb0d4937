import { spawn } from 'node:child_process';
import { startSandbox } from '@/sandbox/server';
import { freePort } from './free-port';

/** `npm start`: the sandbox with its sample business, and the app in the browser. */
const sandbox = await startSandbox({ sample: true });
const port = await freePort(8081);
const address = `http://localhost:${port}`;

const app = spawn('expo', ['start', '--web', '--port', String(port)], {
  stdio: ['ignore', 'pipe', 'inherit'],
  env: {
    ...process.env,
    EXPO_OFFLINE: '1',
    EXPO_NO_TELEMETRY: '1',
    EXPO_PUBLIC_WEB_ORIGIN: sandbox.url,
    EXPO_PUBLIC_BACKEND_URL: sandbox.url,
  },
});
app.stdout.on('data', (text: Buffer) => {
  if (/error|fail|warn/i.test(text.toString())) process.stdout.write(text);
});

async function stop(code: number) {
  app.kill();
  await sandbox.close();
  process.exit(code);
}
app.on('exit', (code) => stop(code ?? 0));
for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => stop(0));

/** The first request makes the bundle; asking for it here means that the first visitor doesn't wait. */
async function warmUp() {
  for (;;) {
    const page = await fetch(address).then(
      (answer) => answer.text(),
      () => null,
    );
    const script = page?.match(/<script src="([^"]+)"/)?.[1];
    if (script)
      return fetch(new URL(script.replaceAll('&amp;', '&'), address)).then((answer) => answer.text());
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
}
await warmUp();

console.log(`\nTavrel is at ${address}\n`);
for (const { role, email, password } of sandbox.signIns)
  console.log(`  ${role.padEnd(24)} ${email.padEnd(36)} ${password}`);
console.log(`\nThe stand-in for its service is at ${sandbox.url}. Ctrl+C stops both.`);
