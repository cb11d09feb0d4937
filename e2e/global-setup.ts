import { fork } from 'node:child_process';
import { once } from 'node:events';

/** Starts what the tests look at, once for all of them. */
export default async function setUp() {
  const host = fork('e2e/host.ts', { execArgv: ['--import', 'tsx'] });
  const [addresses] = await Promise.race([once(host, 'message'), once(host, 'exit')]);
  if (typeof addresses !== 'object') throw new Error('The sandbox or the app did not start; see above.');
  Object.assign(process.env, addresses);
  return async () => {
    host.disconnect();
    await once(host, 'exit');
  };
}
