import type { Device, Position } from '../device';
import type { ExpoClasses } from './expo-classes';
import type { System } from './system';

/** Where the phone is, and the tasks that the system goes on running for the app. */
export function locationModules(expo: ExpoClasses, device: Device, system: System) {
  const { permission, isActive, newId } = system;
  const watches = new Set<number>();
  const inFront = permission('ACCESS_FINE_LOCATION');
  const behind = permission('ACCESS_BACKGROUND_LOCATION');
  /** Who allows only a rough position hides in a square of some two kilometres. */
  const roughly = ({ latitude, longitude }: Position): Position => ({
    latitude: Math.round(latitude * 50) / 50,
    longitude: Math.round(longitude * 50) / 50,
    accuracy: 2000,
  });
  function here() {
    const place = device.locating === 'rough' ? roughly(device.position) : device.position;
    return {
      coords: { ...place, altitude: null, altitudeAccuracy: null, heading: 0, speed: 0 },
      timestamp: Date.now(),
    };
  }
  /** A task that was begun while the app might not locate stays without positions until it is begun anew. */
  const served = new Set(device.allowed.has('ACCESS_FINE_LOCATION') ? device.tasks.keys() : []);
  async function needPermission() {
    if ((await inFront.read()).granted) return;
    throw expo.failure('ERR_LOCATION_UNAUTHORIZED', 'Not authorized to use location services');
  }
  async function locate({ mayShowUserSettingsDialog = true } = {}) {
    await needPermission();
    if (device.locating === 'off' && mayShowUserSettingsDialog) {
      if ((await system.question('Turn on device location')) === 'No thanks')
        throw expo.failure('ERR_LOCATION_SETTINGS_UNSATISFIED', 'Unsatisfied device settings');
      device.locating = 'exact';
    }
    if (device.locating === 'off')
      throw expo.failure('ERR_CURRENT_LOCATION_IS_UNAVAILABLE', 'Current location is unavailable');
    return here();
  }

  const ExpoLocation = expo.module({
    getForegroundPermissionsAsync: inFront.read,
    requestForegroundPermissionsAsync: inFront.ask,
    getBackgroundPermissionsAsync: behind.read,
    requestBackgroundPermissionsAsync: behind.ask,
    hasServicesEnabledAsync: async () => device.locating !== 'off',
    getCurrentPositionAsync: locate,
    async getLastKnownPositionAsync() {
      await needPermission();
      return device.locating === 'off' ? null : here();
    },
    async watchPositionImplAsync(id: number) {
      await locate();
      watches.add(id);
    },
    removeWatchAsync: async (id: number) => void watches.delete(id),
    async startLocationUpdatesAsync(task: string, options: { foregroundService?: object }) {
      await needPermission();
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
    notifyTaskFinishedAsync: async (_task: string, { eventId }: { eventId: string }) =>
      system.finishTask(eventId),
  });

  return {
    ExpoLocation,
    ExpoTaskManager,
    /** Word of a new position, to open screens and to the app's tasks. */
    tellPosition() {
      if (device.locating === 'off') return;
      for (const watchId of watches) {
        ExpoLocation.emit('Expo.locationChanged', { watchId, location: here() });
      }
      for (const taskName of device.tasks.keys()) {
        if (!served.has(taskName)) continue;
        const eventId = newId();
        system.beginTask(eventId);
        ExpoTaskManager.emit(ExpoTaskManager.EVENT_NAME, {
          data: { locations: [here()] },
          error: null,
          executionInfo: { eventId, taskName },
        });
      }
    },
  };
}
