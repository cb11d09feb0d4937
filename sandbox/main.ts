/*
 * Starts the sandbox with sample data, prints its address and sign-ins, and on SIGINT or SIGTERM
 * waits for it to close before the process exits.
 */
import { parseArgs } from 'node:util';
import { signInTable } from './sample';
import { startSandbox } from './server';

/** The sandbox alone: `node --import tsx sandbox/main.ts [--port N]`. */
async function main() {
  const { values } = parseArgs({ options: { port: { type: 'string' } } });
  // Without --port this stays undefined, as Number(undefined) would give NaN.
  const port = values.port === undefined ? undefined : Number(values.port);
  const sandbox = await startSandbox({ port, sample: true });

  console.log(`The sandbox is at ${sandbox.url}`);
  console.log(signInTable(sandbox.signIns));
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    process.on(signal, () => sandbox.close().then(() => process.exit(0)));
  }
}

void main();
