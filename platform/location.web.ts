import type { LocationPermission, Position } from './location';

export async function locationPermission(): Promise<LocationPermission> {
  const { state } = await navigator.permissions.query({ name: 'geolocation' });
  return { granted: state === 'granted', canAsk: state === 'prompt' };
}

/** A browser asks when a position is wanted, so any position will do. */
export async function askLocationPermission(): Promise<LocationPermission> {
  await locate({ maximumAge: Number.POSITIVE_INFINITY }).catch(() => undefined);
  return locationPermission();
}

/** A browser has one permission for all. */
export const backgroundLocationPermission = locationPermission;
export const askBackgroundLocationPermission = askLocationPermission;

/** Where the device is now; it may take long to find out. */
export async function currentPosition(accuracy: 'balanced' | 'high'): Promise<Position> {
  const { coords } = await locate({ enableHighAccuracy: accuracy === 'high' });
  return { latitude: coords.latitude, longitude: coords.longitude, accuracy: coords.accuracy };
}

const locate = (options: PositionOptions) =>
  new Promise<GeolocationPosition>((resolve, reject) => {
    navigator.geolocation.getCurrentPosition(resolve, reject, options);
  });
