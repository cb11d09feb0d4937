import { onPositions } from '@/platform/background-location';
import { recordPositions } from './ping-buffer';
import { LOCATION_TASK, stopTrackingUnless, trackingTarget } from './tracking';

/** The app's entry loads this before its screens: positions may come while there are none. */
onPositions(LOCATION_TASK, async (positions) => {
  const target = await trackingTarget();
  if (target) await recordPositions(positions, target);
  else await stopTrackingUnless((now) => now !== null);
});
