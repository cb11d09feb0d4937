import type { Device, Position } from '../device';
import type { ExpoClasses } from './expo-classes';
import type { System } from './system';

/** Where the phone is, and the tasks that the system goes on running for the app. */
export function locationModules(expo: ExpoClasses, device: Device, { permission, isActive, newId }: System) {
  const watches = new Set<number>();
  const inFront = permission('ACCESS_FINE_LOCATION');
  const behind = permission('ACCESS_BACKGROUND_LOCATION');
  const here = ({ latitude, longitude, accuracy }: Position = device.position) => ({
    coords: { latitude, longitude, accuracy, altitude: null, altitudeAccuracy: null, heading: 0, speed: 0 },
    timestamp: Date.now(),
  });
  /** A task that was begun while the app might not locate stays without positions until it is begun anew. */
  const served = new Set(device.allowed.has('ACCESS_FINE_LOCATION') ? device.tasks.keys() : []);
  async function locate() {
    if ((await inFront.read()).granted) return here();
    throw expo.failure('ERR_LOCATION_UNAUTHORIZED', 'Not authorized to use location services');
  }

  const ExpoLocation = expo.module({
    getForegroundPermissionsAsync: inFront.read,
    requestForegroundPermissionsAsync: inFront.ask,
    getBackgroundPermissionsAsync: behind.read,
    requestBackgroundPermissionsAsync: behind.ask,
    hasServicesEnabledAsync: async () => true,
    getCurrentPositionAsync: locate,
    getLastKnownPositionAsync: locate,
    async watchPositionImplAsync(id: number) {
      await locate();
      watches.add(id);
    },
    removeWatchAsync: async (id: number) => void watches.delete(id),
    async startLocationUpdatesAsync(task: string, options: { foregroundService?: object }) {
      await locate();
      if (!options.foregroundService && !(await behind.read()).granted) {
        throw expo.failure('ERR_LOCATION_UNAUTHORIZED', 'Not authorized to use background location services');
      }
      if (options.foregroundService && !isActive()) {
        throw expo.failure(
          'ERR_FOREGROUND_SERVICE_START_NOT_ALLOWED',
          'The service cannot be started from behind',
        );
      }
      device.tasks.set(task, options);
      served.add(task);
    },
    hasStartedLocationUpdatesAsync: async (task: string) => device.tasks.has(task),
    stopLocationUpdatesAsync: async (task: string) => void device.tasks.delete(task),
  });

  const ExpoTaskManager = expo.module({
    EVENT_NAME: 'TaskManager.executeTask',
    isAvailableAsync: async () => true,
    isTaskRegisteredAsync: async (task: string) => device.tasks.has(task),
    getTaskOptionsAsync: async (task: string) => device.tasks.get(task) ?? null,
    getRegisteredTasksAsync: async () =>
      Array.from(device.tasks, ([taskName, options]) => ({ taskName, taskType: 'location', options })),
    unregisterTaskAsync: async (task: string) => void device.tasks.delete(task),
    unregisterAllTasksAsync: async () => device.tasks.clear(),
    notifyTaskFinishedAsync: async () => undefined,
  });

  return {
    ExpoLocation,
    ExpoTaskManager,
    /** Word of a new position, to open screens and to the app's tasks. */
    tellPosition() {
      for (const watchId of watches) {
        ExpoLocation.emit('Expo.locationChanged', { watchId, location: here() });
      }
      for (const taskName of device.tasks.keys()) {
        if (!served.has(taskName)) continue;
        ExpoTaskManager.emit(ExpoTaskManager.EVENT_NAME, {
          data: { locations: [here()] },
          error: null,
          executionInfo: { eventId: newId(), taskName },
        });
      }
    },
  };
}
