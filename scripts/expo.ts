import { execFile } from 'node:child_process';
import { promisify } from 'node:util';

export const OFFLINE = { EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' };

/** Has the app look for its service at the address. */
export const serviceAt = (url: string) => ({ EXPO_PUBLIC_WEB_ORIGIN: url, EXPO_PUBLIC_BACKEND_URL: url });

interface Surroundings {
  cwd?: string;
  env?: Record<string, string>;
}

/** Runs a command of Expo to its end. */
export const expo = (args: string[], { cwd, env }: Surroundings = {}) =>
  promisify(execFile)('expo', args, {
    cwd,
    env: { ...process.env, NODE_ENV: 'production', CI: '1', ...OFFLINE, ...env },
  });
