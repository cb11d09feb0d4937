import { useEffect, useEffectEvent, useState } from 'react';
import { useSession } from '@/data/session';
import { watchAppState } from '@/platform/app-state';
import { tracksInBackground } from '@/platform/background-location';
import { useAutoClockTarget } from './auto-clock';
import { useLocationConsent } from './location-consent';
import { flushBuffer, useTrackingEnd } from './ping-buffer';
import { useOpenTimeEntry } from './time-clock';
import { startTracking, stopTracking, type TrackingAnswer, type TrackingMode } from './tracking';

/**
 * Has the phone tell where the member is: while they are on the clock or expected at a job, share their location,
 * have agreed to it and are not on leave. `blocked` says that the phone itself is in the way.
 */
export function useBackgroundLocation(): { blocked: boolean } {
  const { loading, session, membership } = useSession();
  const userId = session?.user.id ?? '';
  const { data: entry } = useOpenTimeEntry();
  const consent = useLocationConsent({ enabled: tracksInBackground });
  const endedAt = useTrackingEnd(userId);

  const { upToDate, shareLocationEnabled, onTimeOff } = consent.data ?? {};
  const isAllowed = Boolean(
    membership && consent.dataUpdatedAt > endedAt && upToDate && shareLocationEnabled && !onTimeOff,
  );
  const clock = entry && (entry.jobId ?? 'workday');
  const expected = useAutoClockTarget(clock, isAllowed && entry !== undefined && !entry?.jobId);
  const jobId = entry?.jobId ?? expected;
  const mode: TrackingMode = entry ? 'shift' : 'arrival';
  const isWanted = isAllowed && Boolean(entry || jobId);
  // Until all has been read once, what an earlier run of the app began goes on.
  const isKnown = membership ? Boolean(consent.data) && (!isAllowed || entry !== undefined) : !loading;

  const [answer, setAnswer] = useState<TrackingAnswer | null>(null);
  useEffect(() => {
    if (!isKnown || !tracksInBackground) return;
    if (isWanted) void startTracking({ userId, jobId, mode }).then(setAnswer);
    else void stopTracking();
  }, [isKnown, isWanted, userId, jobId, mode]);

  const tryAgain = useEffectEvent(() => {
    void flushBuffer();
    // The member may come from the phone's settings.
    if (isKnown && isWanted) void startTracking({ userId, jobId, mode }).then(setAnswer);
  });
  useEffect(() => {
    if (!tracksInBackground) return;
    void flushBuffer();
    return watchAppState((active) => active && tryAgain());
  }, []);

  const isRefused = answer === 'denied' || answer === 'unavailable';
  return { blocked: isWanted && Boolean(entry?.jobId) && isRefused };
}
