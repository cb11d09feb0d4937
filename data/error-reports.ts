import { useEffect } from 'react';
import { watchAppState } from '@/platform/app-state';
import { restartApp } from '@/platform/app-updates';
import { device, endsOffScreen, watchUncaughtErrors } from '@/platform/device';
import { answerWithin } from './answer-within';
import { WEB_ORIGIN } from './config';
import { isOnline } from './connectivity';
import { readJson, writeJson } from './file-store';
import { createLine } from './in-turn';
import { isPage, timedFetch } from './timed-fetch';

export interface ErrorReport {
  /** The message and the place it came from: failures with the same key are one report. */
  key: string;
  message: string;
  stack: string | null;
  occurredAt: string;
  occurrences: number;
  fromQueue: boolean;
}

interface ShutdownMarker {
  running: boolean;
  at: string;
}

const REPORTS = 'error-reports.json';
const MARKER = 'shutdown.json';
const MOST_KEPT = 20;
const MOST_SENT = 10;

const readReports = async () => (await readJson(REPORTS, asReports)) ?? [];

function asReports(value: unknown): ErrorReport[] {
  if (Array.isArray(value)) return value;
  throw new Error('The file of error reports holds no list');
}

/** Each change of the list reads it, changes it and writes it back: one at a time, or one would be lost. */
const inTurn = createLine();
const changeReports = (change: (reports: ErrorReport[]) => ErrorReport[]) =>
  inTurn(async () => writeJson(REPORTS, change(await readReports())));

/** Keeps a failure that nobody on the screen sees, to be sent when the phone is online; ends once it is kept. */
export async function reportError(error: unknown, { fromQueue = false } = {}): Promise<void> {
  const { message, stack } = describe(error);
  if (!message) return;
  const key = `${message}::${stack?.split('\n')[1]?.trim() ?? ''}`;
  const now = new Date().toISOString();
  await changeReports((reports) => {
    const known = reports.find((report) => report.key === key);
    if (known) known.occurrences += 1;
    else reports.push({ key, message, stack, occurredAt: now, occurrences: 1, fromQueue });
    return reports.slice(-MOST_KEPT);
  }).catch(() => undefined);
}

function describe(error: unknown): { message?: string; stack: string | null } {
  if (error instanceof Error) return { message: error.message || error.name, stack: error.stack ?? null };
  if (typeof error === 'string') return { message: error, stack: null };
  try {
    return { message: JSON.stringify(error), stack: null };
  } catch {
    return { stack: null };
  }
}

export const pendingErrorCount = async (): Promise<number> => (await readReports()).length;

/** Sends the oldest reports; those that the service takes leave the phone. */
export async function flushErrorReports(): Promise<void> {
  const reports = await readReports();
  if (reports.length === 0 || !(await isOnline())) return;
  const sent = new Set<string>();
  for (const report of reports.slice(0, MOST_SENT)) {
    const answer = await send(report);
    if (!answer || isPage(answer)) break;
    if (answer.ok) sent.add(report.key);
  }
  if (sent.size > 0) await changeReports((latest) => latest.filter(({ key }) => !sent.has(key)));
}

function send({ message, stack, fromQueue, occurredAt, occurrences }: ErrorReport): Promise<Response | null> {
  const { appVersion, buildNumber, androidApiLevel, model: deviceModel } = device;
  const body = {
    message,
    stack,
    device: {
      appVersion,
      buildNumber,
      androidApiLevel,
      deviceModel,
      networkState: 'online',
      fromQueue,
      occurredAt,
      occurrences,
    },
  };
  return timedFetch(`${WEB_ORIGIN}/api/mobile/log-error`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
  }).catch(() => null);
}

const markRunning = (running: boolean) => {
  const marker: ShutdownMarker = { running, at: new Date().toISOString() };
  return writeJson(MARKER, marker);
};

/** The marker still says "running" when the app crashed, or was ended on screen. */
async function reportUncleanShutdown(): Promise<void> {
  // Asked for together: an app that leaves the front meanwhile notes that after both.
  const [marker] = await Promise.all([readJson<ShutdownMarker>(MARKER), markRunning(true)]);
  if (marker?.running && endsOffScreen)
    void reportError(`App did not shut down cleanly (last run started ${marker.at})`);
}

/** Starts the app again on its update: it ends on screen, but has not crashed. */
export async function restartOnUpdate(): Promise<void> {
  await markRunning(false);
  await restartApp();
}

/** How long an error may keep the app from ending, should the phone not take the report. */
const LAST_WORDS_MS = 1000;

/** Reports what nothing caught; called as the script loads, since the first drawing may fail already. */
export const beginErrorReports = (): void =>
  watchUncaughtErrors((error) => answerWithin(LAST_WORDS_MS, reportError(error), undefined));

/** Reports a run that ended in a crash, and sends what is kept; for the root of the app, once. */
export function useErrorReporter(): void {
  useEffect(() => {
    void reportUncleanShutdown();
    void flushErrorReports();
    return watchAppState((active) => {
      void markRunning(active);
      if (active) void flushErrorReports();
    });
  }, []);
}
