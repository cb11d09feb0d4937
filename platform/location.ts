import * as Location from 'expo-location';

export interface LocationPermission {
  granted: boolean;
  /** Whether the system would still show its question. */
  canAsk: boolean;
}

export interface Position {
  latitude: number;
  longitude: number;
  /** The radius in metres within which it is right; null when the device doesn't say. */
  accuracy: number | null;
}

const answerOf = ({ granted, canAskAgain }: Location.LocationPermissionResponse): LocationPermission => ({
  granted,
  canAsk: canAskAgain,
});

/** May the app know where it is while it is in front? */
export const locationPermission = async () => answerOf(await Location.getForegroundPermissionsAsync());
export const askLocationPermission = async () => answerOf(await Location.requestForegroundPermissionsAsync());

/** And while it is closed? The system asks only whoever has allowed the first. */
export const backgroundLocationPermission = async () =>
  answerOf(await Location.getBackgroundPermissionsAsync());
export const askBackgroundLocationPermission = async () =>
  answerOf(await Location.requestBackgroundPermissionsAsync());

const ACCURACY = { balanced: Location.Accuracy.Balanced, high: Location.Accuracy.High };

/** Where the device is now; it may take long to find out. */
export async function currentPosition(accuracy: keyof typeof ACCURACY): Promise<Position> {
  const { coords } = await Location.getCurrentPositionAsync({
    accuracy: ACCURACY[accuracy],
    // With location switched off, the system would ask at every tap that takes a rough position along.
    mayShowUserSettingsDialog: accuracy === 'high',
  });
  return { latitude: coords.latitude, longitude: coords.longitude, accuracy: coords.accuracy };
}
