/*
 * Draws pins as markers on the map component it is given and keeps them in view. The first render
 * fixes the starting region. If there were no pins then, an effect moves the view once when some
 * arrive, unless a finger has touched the map by that time. Markers are tracked for changes until
 * their places have rested for a while.
 */
import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import type { MapHandle, NativeMap } from '@/platform/native-map';
import type { Palette } from '../theme/theme';
import { type DrawnPin, isMapBadge, type MapPin } from './map-pins';
import { regionOf } from './map-projection';
import { PinGlyph } from './pin-glyph';

const TRACKED_MS = 800;
const FIRST_FIT_MS = 300;

interface NativePinMapProps {
  map: NativeMap;
  palette: Palette;
  /** In the order in which they are drawn. */
  pins: readonly DrawnPin[];
  onPressPin?: (pin: MapPin) => void;
  onInteracting?: (active: boolean) => void;
}

export function NativePinMap(props: NativePinMapProps) {
  const { map, palette, pins, onPressPin, onInteracting } = props;
  const view = useRef<MapHandle>(null);
  const touched = useRef(false);
  // True from the start when there are pins at mount, since the initial region already frames them
  // and no later move is needed.
  const fitted = useRef(pins.length > 0);
  // The initialiser runs at mount only, so pins that come later don't change the region handed to
  // the map.
  const [initialRegion] = useState(() => regionOf(pins));

  // Redrawing custom markers is costly, so the map does it only while they have just moved.
  const places = pins.map(({ id, lat, lng }) => `${id}@${lat},${lng}`).join('|');
  // The places for which the tracking time has run out; null at first, so new markers are tracked
  // from their first render.
  const [drawn, setDrawn] = useState<string | null>(null);
  useEffect(() => {
    // Another move within the 800 ms clears this timer and starts a new one. A new label alone
    // leaves the string as it was, so tracking stays off.
    const timer = setTimeout(() => setDrawn(places), TRACKED_MS);
    return () => clearTimeout(timer);
  }, [places]);

  useEffect(() => {
    // The effect runs for every new pins array, even one with equal contents; the two refs are
    // what limit it to one move.
    if (fitted.current || touched.current || pins.length === 0) return;
    fitted.current = true;
    view.current?.animateToRegion(regionOf(pins), FIRST_FIT_MS);
  }, [pins]);

  const release = () => onInteracting?.(false);
  return (
    <View
      style={{ flex: 1 }}
      onTouchStart={() => {
        touched.current = true;
        onInteracting?.(true);
      }}
      onTouchEnd={release}
      onTouchCancel={release}
    >
      <map.MapView
        ref={view}
        style={{ flex: 1 }}
        initialRegion={initialRegion}
        rotateEnabled={false}
        pitchEnabled={false}
        toolbarEnabled={false}
      >
        {pins.map((pin) => (
          <map.Marker
            key={`${pin.kind} ${pin.id}`}
            coordinate={{ latitude: pin.lat, longitude: pin.lng }}
            title={pin.label}
            description={pin.detail ?? undefined}
            anchor={{ x: 0.5, y: isMapBadge(pin.kind) ? 0.5 : 1 }}
            tracksViewChanges={drawn !== places}
            onCalloutPress={pin.kind === 'job' ? () => onPressPin?.(pin) : undefined}
          >
            <PinGlyph palette={palette} kind={pin.kind} />
          </map.Marker>
        ))}
      </map.MapView>
    </View>
  );
}
