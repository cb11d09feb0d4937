import { View } from 'react-native';
import { useBackgroundLocation } from '@/features/planning/background-location';
import { CLOCK_BAR_HEIGHT, ClockedInBanner, useClockedIn } from '@/features/planning/clocked-in';
import { BottomIsClear, column, usePalette } from '@/ui';
import { useBarBelow } from './bottom-bar';
import { useLateRefusals } from './late-refusals';
import { useLeftShot } from './left-shot';
import { LocationBlockedBanner } from './location-blocked-banner';
import { OfflineBanner } from './offline-banner';
import { RouteGuard } from './route-guard';
import { UpdateReadyBanner } from './update-ready-banner';

/** Every screen, the clocked-in bar over its top and the app's other bars below it. */
export function AppFrame() {
  const clockedIn = useClockedIn();
  const { blocked } = useBackgroundLocation();
  const barBelow = useBarBelow();
  useLateRefusals();
  useLeftShot();
  return (
    <View style={{ flex: 1, backgroundColor: usePalette().background }}>
      {/* Before the screens, so that it is read out first; it lies over their upper edge. */}
      <ClockedInBanner />
      <View style={{ ...column, flex: 1 }}>
        <View role="main" style={{ flex: 1, marginTop: clockedIn ? CLOCK_BAR_HEIGHT : 0 }}>
          <BottomIsClear value={barBelow}>
            <RouteGuard />
          </BottomIsClear>
        </View>
        {blocked && <LocationBlockedBanner />}
        <OfflineBanner />
        <UpdateReadyBanner />
      </View>
    </View>
  );
}
