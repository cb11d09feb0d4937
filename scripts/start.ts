import { spawn } from 'node:child_process';
import { signInTable } from '@/sandbox/sample';
import { startSandbox } from '@/sandbox/server';
import { OFFLINE, serviceAt } from './expo';
import { freePort } from './free-port';

/** The first request makes the bundle; asking for it here means that the first visitor doesn't wait. */
async function bundled(address: string): Promise<void> {
  for (;;) {
    const page = await fetch(address).then(
      (answer) => answer.text(),
      () => '',
    );
    const script = page.match(/<script src="([^"]+)"/)?.[1];
    if (script) {
      const answer = await fetch(new URL(script.replaceAll('&amp;', '&'), address));
      await answer.arrayBuffer();
      return;
    }
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
}

/** The sandbox with its sample business, and the app in the browser. */
async function main() {
  const [sandbox, port] = await Promise.all([startSandbox({ sample: true }), freePort(8081)]);
  const address = `http://localhost:${port}`;
  const app = spawn('expo', ['start', '--web', '--localhost', '--port', String(port)], {
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, ...OFFLINE, ...serviceAt(sandbox.url) },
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
  process.on('SIGINT', () => stop(0));
  process.on('SIGTERM', () => stop(0));

  await bundled(address);
  console.log(`\nTavrel is at ${address}\n\n${signInTable(sandbox.signIns)}`);
  console.log(`\nThe stand-in for its service is at ${sandbox.url}. Ctrl+C stops both.`);
}

main();
