import { cp, mkdir, readdir, rm, symlink, writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import type { TestProject } from 'vitest/node';
import { startSandbox } from '@/sandbox/server';
import { expo, serviceAt } from '@/scripts/expo';

declare module 'vitest' {
  interface ProvidedContext {
    /** The app's script for Android. */
    script: string;
    /** The folder of the app in the native project. */
    nativeApp: string;
    sandbox: string;
  }
}

/** Makes the app once for all tests, its script readable instead of compiled, for a sandbox that they share. */
export default async function setUp(project: TestProject) {
  const sandbox = await startSandbox({ port: 54600, sample: true, testing: true });
  const folder = `.cache/android-phone-${sandbox.port}`;
  await rm(folder, { recursive: true, force: true });
  const [script, nativeApp] = await Promise.all([
    makeScript(`${folder}/script`, sandbox.url),
    makeNativeProject(`${folder}/native`),
  ]);
  project.provide('script', script);
  project.provide('nativeApp', nativeApp);
  project.provide('sandbox', sandbox.url);
  return () => Promise.all([sandbox.close(), rm(folder, { recursive: true })]);
}

async function makeScript(folder: string, service: string): Promise<string> {
  await expo(['export', '-p', 'android', '--no-bytecode', '--no-minify', '--output-dir', folder], {
    env: serviceAt(service),
  });
  const scripts = `${folder}/_expo/static/js/android`;
  const name = (await readdir(scripts)).find((file) => file.endsWith('.js'));
  return `${scripts}/${name}`;
}

async function makeNativeProject(folder: string): Promise<string> {
  await mkdir(folder, { recursive: true });
  for (const file of ['app.json', 'app.config.ts', 'native-project.ts', 'package.json']) {
    await cp(file, `${folder}/${file}`);
  }
  for (const shared of ['assets', 'node_modules']) await symlink(resolve(shared), `${folder}/${shared}`);
  await writeFile(`${folder}/firebase.json`, '{"project_info": {}}');
  await expo(['prebuild', '-p', 'android', '--no-install'], {
    cwd: folder,
    env: { FIREBASE_FILE: './firebase.json' },
  });
  return `${folder}/android/app`;
}
