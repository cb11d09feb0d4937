import type { ComponentType, ReactNode, Ref } from 'react';
import type { ViewProps } from 'react-native';

interface MapRegion {
  latitude: number;
  longitude: number;
  latitudeDelta: number;
  longitudeDelta: number;
}

export interface MapHandle {
  animateToRegion(region: MapRegion, durationMs: number): void;
}

interface MapViewProps extends ViewProps {
  ref?: Ref<MapHandle>;
  initialRegion: MapRegion;
  rotateEnabled: boolean;
  pitchEnabled: boolean;
  toolbarEnabled: boolean;
}

interface MarkerProps {
  coordinate: { latitude: number; longitude: number };
  title: string;
  description?: string;
  /** The point of the drawn marker that stands on the coordinate, in shares of its size. */
  anchor: { x: number; y: number };
  /** Whether the map redraws the marker when its view changes, which is costly. */
  tracksViewChanges: boolean;
  onCalloutPress?: () => void;
  children: ReactNode;
}

export interface NativeMap {
  MapView: ComponentType<MapViewProps>;
  Marker: ComponentType<MarkerProps>;
}

function load(): NativeMap | null {
  try {
    const { default: MapView, Marker }: { default?: NativeMap['MapView']; Marker?: NativeMap['Marker'] } =
      require('react-native-maps');
    return MapView && Marker ? { MapView, Marker } : null;
  } catch {
    return null;
  }
}

/** The device's own map, in builds that carry it. */
export const nativeMap = load();
