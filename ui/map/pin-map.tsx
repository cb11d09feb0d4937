/*
 * Shows jobs, people and sites in a framed panel. Offline, a note with the number of places to
 * visit is all there is, and no map is mounted. Online, the three lists are joined into one
 * drawing order and go to the native map where the build has one, or else to a plain plot. A label
 * lies over either when there are neither jobs nor people.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useIsOnline } from '@/data/connectivity';
import { inEnglish, useT } from '@/data/translation';
import { nativeMap } from '@/platform/native-map';
import { Icon } from '../icon';
import { elevation, type Palette, radius, spacing, type } from '../theme/theme';
import type { DrawnPin, MapPin } from './map-pins';
import { NativePinMap } from './native-pin-map';
import { PlainPlot } from './plain-plot';

interface PinMapProps {
  /** The jobs. */
  pins: readonly MapPin[];
  people?: readonly MapPin[];
  /**
   * Unlike jobs and people, these bring their own kind, as there are several sorts of them.
   */
  sites?: readonly DrawnPin[];
  palette: Palette;
  height?: number;
  /**
   * Replaces the usual words about there being no jobs.
   */
  emptyLabel?: string;
  onPressPin?: (pin: MapPin) => void;
  /** Lets a page hold still while a finger moves the map on it. */
  onInteracting?: (active: boolean) => void;
}

/**
 * The list that a pin came in decides its kind: the given one is written last and wins over any
 * that the pin already carries.
 */
const ofKind = (pins: readonly MapPin[], kind: string) => pins.map((pin): DrawnPin => ({ ...pin, kind }));

/** Where today's work is, and who is near it. */
export function PinMap({
  pins,
  people = [],
  sites = [],
  palette,
  height = 220,
  emptyLabel,
  onPressPin,
  onInteracting,
}: PinMapProps) {
  const t = useT();
  const online = useIsOnline();
  // Sites are left out: they are only surroundings, so a map with nothing else still gets the
  // empty label.
  const toVisit = pins.length + people.length;
  // Used both online and offline, so the panel keeps its size when the connection changes. Hidden
  // overflow cuts off pins that the plain plot puts outside the frame.
  const frame = {
    height,
    overflow: 'hidden',
    borderWidth: StyleSheet.hairlineWidth,
    borderRadius: radius.md,
    borderColor: palette.border,
    backgroundColor: palette.muted,
  } as const;

  // Stands below the hooks, which have to run in every render whichever branch is taken.
  if (!online) {
    return (
      <View style={[frame, { alignItems: 'center', justifyContent: 'center', gap: spacing.sm }]}>
        <Icon name="cloud-offline-outline" size={22} color={palette.mutedForeground} />
        <Text style={[type.caption, { textAlign: 'center', color: palette.foreground }]}>
          {inEnglish('No map while you are offline.', t('mobile.dispatch.mapEmpty'))}
          {toVisit > 0 &&
            inEnglish(`\n${toVisit} ${toVisit === 1 ? 'place' : 'places'} to go, listed below.`, '')}
        </Text>
      </View>
    );
  }
  // People lie on top of jobs, and jobs on top of sites.
  const drawn = [...sites, ...ofKind(pins, 'job'), ...ofKind(people, 'person')];
  // The plain plot needs the height to work out places, and gets no onInteracting because it can't
  // be moved by a finger. The empty label takes no touches, so the map below it can still be
  // moved.
  return (
    <View style={frame}>
      {nativeMap ? (
        <NativePinMap
          map={nativeMap}
          palette={palette}
          pins={drawn}
          onPressPin={onPressPin}
          onInteracting={onInteracting}
        />
      ) : (
        <PlainPlot palette={palette} pins={drawn} height={height} onPressPin={onPressPin} />
      )}
      {toVisit === 0 && (
        <View
          style={{
            position: 'absolute',
            top: spacing.sm,
            left: spacing.sm,
            right: spacing.sm,
            alignItems: 'center',
            pointerEvents: 'none',
          }}
        >
          <View
            style={[
              elevation(palette, 'overlay'),
              {
                paddingHorizontal: spacing.md,
                paddingVertical: spacing.xs,
                borderWidth: StyleSheet.hairlineWidth,
                borderRadius: radius.sm,
                backgroundColor: palette.card,
              },
            ]}
          >
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {emptyLabel ?? t('dashboard.noJobs')}
            </Text>
          </View>
        </View>
      )}
    </View>
  );
}
