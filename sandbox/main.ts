import { parseArgs } from 'node:util';
import { startSandbox } from './server';

/** The sandbox alone: `node --import tsx sandbox/main.ts [--port N]`. */
async function main() {
  const { values } = parseArgs({ options: { port: { type: 'string' } } });
  const port = values.port === undefined ? undefined : Number(values.port);
  const sandbox = await startSandbox({ port, sample: true });

  console.log(`The sandbox is at ${sandbox.url}`);
  for (const { role, email, password } of sandbox.signIns) {
    console.log(`  ${role.padEnd(24)} ${email.padEnd(36)} ${password}`);
  }
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => sandbox.close().then(() => process.exit(0)));
  }
}

void main();
