import {
  askBackgroundLocationPermission,
  askLocationPermission,
  backgroundLocationPermission,
  locationPermission,
} from '@/platform/location';

export type TrackingPermissionResult = 'granted' | 'denied' | 'unavailable';

/** Asks for what it takes to tell where the phone is, also while the app is closed. */
export async function requestTrackingPermission(): Promise<TrackingPermissionResult> {
  try {
    const { granted } = await askLocationPermission();
    return granted && (await askBackgroundLocationPermission()).granted ? 'granted' : 'denied';
  } catch (error) {
    console.warn('[location] could not ask for the permission', error);
    return 'unavailable';
  }
}

/** Whether the phone allows that already; it never asks. */
export async function hasTrackingPermission(): Promise<boolean> {
  try {
    return (await locationPermission()).granted && (await backgroundLocationPermission()).granted;
  } catch {
    return false;
  }
}
