import * as Location from 'expo-location';
import * as TaskManager from 'expo-task-manager';

export interface SeenPosition {
  latitude: number;
  longitude: number;
  /** When the device was there, in ISO 8601. */
  at: string;
}

interface PositionUpdates {
  /** How far the device has to move before it tells again. */
  meters: number;
  /** What stands in the phone's shade for as long as it tells. */
  notice: { title: string; body: string; color: string };
}

/** Whether the device can go on telling where it is while the app is closed. */
export const tracksInBackground = true;

const MINUTE = 60_000;

/** Has to be called as the script loads: the system may start the app only to hand over positions. */
export function onPositions(task: string, receive: (positions: SeenPosition[]) => Promise<void>): void {
  TaskManager.defineTask<{ locations?: Location.LocationObject[] }>(task, async ({ data, error }) => {
    if (error || !data.locations?.length) return;
    await receive(
      data.locations.map(({ coords, timestamp }) => ({
        latitude: coords.latitude,
        longitude: coords.longitude,
        at: new Date(timestamp).toISOString(),
      })),
    );
  });
}

export const updatesRun = (task: string): Promise<boolean> => Location.hasStartedLocationUpdatesAsync(task);

/** The system lets an app begin this only while it is in front. What runs already goes on as is asked now. */
export const startUpdates = (task: string, { meters, notice }: PositionUpdates): Promise<void> =>
  Location.startLocationUpdatesAsync(task, {
    accuracy: Location.Accuracy.Balanced,
    timeInterval: MINUTE,
    distanceInterval: meters,
    pausesUpdatesAutomatically: false,
    foregroundService: {
      notificationTitle: notice.title,
      notificationBody: notice.body,
      notificationColor: notice.color,
    },
  });

export const stopUpdates = (task: string): Promise<void> => Location.stopLocationUpdatesAsync(task);
