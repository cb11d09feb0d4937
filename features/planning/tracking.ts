import { readJson, removeJson, writeJson } from '@/data/file-store';
import { createLine } from '@/data/in-turn';
import { translateNow } from '@/i18n';
import { appIsActive } from '@/platform/app-state';
import { startUpdates, stopUpdates, updatesRun } from '@/platform/background-location';
import { BRAND_GREEN } from '@/ui/theme/brand-green';
import { hasTrackingPermission } from './tracking-permission';

export const LOCATION_TASK = 'dorv-background-location';

/** On the clock, or expected at a job. */
export type TrackingMode = 'shift' | 'arrival';

/** What positions are recorded for. Without one nothing is recorded, whatever the system still delivers. */
export interface TrackingTarget {
  /** Whose movements they are: a phone may change hands before they are sent. */
  userId: string;
  jobId: string | null;
  mode: TrackingMode;
  /** ISO 8601. */
  startedAt: string;
}

const DOCUMENT = 'location-target.json';
const METERS: Record<TrackingMode, number> = { shift: 0, arrival: 50 };

export const trackingTarget = () => readJson<TrackingTarget>(DOCUMENT);

/** Whether the phone tells the service where the member is. */
export const isTracking = (): Promise<boolean> => updatesRun(LOCATION_TASK).catch(() => false);

/** Starts and stops wait for each other, so that the last one asked for holds. */
const inTurn = createLine();

export type TrackingAnswer = 'started' | 'already-running' | 'denied' | 'unavailable';

/** Records positions for the target from now on. It never asks for a permission, and never fails. */
export const startTracking = (wanted: Omit<TrackingTarget, 'startedAt'>): Promise<TrackingAnswer> =>
  inTurn(async () => {
    try {
      return (await hasTrackingPermission()) ? await start(wanted) : 'denied';
    } catch (error) {
      console.warn('[location] could not start', error);
      return 'unavailable';
    }
  });

async function start(wanted: Omit<TrackingTarget, 'startedAt'>): Promise<TrackingAnswer> {
  const target: TrackingTarget = { ...wanted, startedAt: new Date().toISOString() };
  const runs = await updatesRun(LOCATION_TASK);
  await writeJson(DOCUMENT, target);
  if (runs && !appIsActive()) return 'already-running';
  // Those that run begin anew: they are silent if they began while the phone refused the app its position.
  await startUpdates(LOCATION_TASK, {
    meters: METERS[wanted.mode],
    notice: {
      title: translateNow('mobile.job.sharingLocation'),
      body: translateNow('mobile.location.serviceBody'),
      color: BRAND_GREEN,
    },
  });
  return runs ? 'already-running' : 'started';
}

/** Ends the recording of positions at once. */
export const stopTracking = (): Promise<void> => inTurn(stop);

/** The same, unless somebody else's positions, or any at all, are wanted by now. */
export const stopTrackingUnless = (isWanted: (target: TrackingTarget | null) => boolean): Promise<void> =>
  inTurn(async () => {
    if (!isWanted(await trackingTarget())) await stop();
  });

async function stop(): Promise<void> {
  // Without a target the next delivery ends the updates, should the system not do it now.
  await removeJson(DOCUMENT).catch((error) => console.warn('[location] the target stays', error));
  if (await isTracking()) await stopUpdates(LOCATION_TASK).catch(() => undefined);
}
