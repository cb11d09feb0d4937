import { readdir, rm } from 'node:fs/promises';
import type { TestProject } from 'vitest/node';
import { startSandbox } from '@/sandbox/server';
import { expo, serviceAt } from '@/scripts/expo';

declare module 'vitest' {
  interface ProvidedContext {
    /** The app's script for Android. */
    script: string;
    sandbox: string;
  }
}

/** Makes the script once for all tests, readable instead of compiled, for a sandbox that they share. */
export default async function setUp(project: TestProject) {
  const sandbox = await startSandbox({ port: 54600, sample: true, testing: true });
  const folder = `.cache/android-phone-${sandbox.port}`;
  await expo(['export', '-p', 'android', '--no-bytecode', '--no-minify', '--output-dir', folder], {
    env: serviceAt(sandbox.url),
  });
  const scripts = `${folder}/_expo/static/js/android`;
  const name = (await readdir(scripts)).find((file) => file.endsWith('.js'));
  project.provide('script', `${scripts}/${name}`);
  project.provide('sandbox', sandbox.url);
  return () => Promise.all([sandbox.close(), rm(folder, { recursive: true })]);
}
