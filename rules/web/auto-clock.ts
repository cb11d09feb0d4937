import type { WorkingHoursWindow } from '../working-hours';
import { toMs } from '../zoned-time';
import { departureRadiusMeters } from './distances';

/** Nobody is clocked off sooner than this after clocking on: a first position is often far off. */
export const AUTO_CLOCK_SETTLE_MS = 5 * 60_000;

export interface ClockOnFacts {
  enabled: boolean;
  hasOpenEntry: boolean;
  workedThisJobToday: boolean;
  onTimeOff: boolean;
  window: WorkingHoursWindow;
  distanceMeters: number;
  arrivalRadiusMeters: number;
  /** When the position was read. */
  at: string;
}

export type ClockOnDecision =
  | { clockOn: true; at: string }
  | {
      clockOn: false;
      reason:
        | 'disabled'
        | 'alreadyClockedIn'
        | 'alreadyWorkedThisJob'
        | 'onTimeOff'
        | 'outsideHours'
        | 'notArrived';
    };

export interface ClockOffFacts {
  enabled: boolean;
  entry: { jobId: string | null; clockIn: string } | null;
  /** The job whose address the distance was measured to. */
  jobId: string;
  distanceMeters: number;
  arrivalRadiusMeters: number;
  lastOnSiteAt?: string | null;
  now: string;
}

export type ClockOffDecision =
  | { clockOff: true; at: string }
  | {
      clockOff: false;
      reason: 'disabled' | 'notClockedIn' | 'otherJob' | 'stillOnSite' | 'neverOnSite' | 'tooSoon';
    };

export interface LocationSharingFacts {
  shareLocationEnabled: boolean;
  onTimeOff: boolean;
  stillClockedIn: boolean;
  window: WorkingHoursWindow;
}

export interface LocationSharingDecision {
  autoStart: boolean;
  blockedReason: 'disabled' | 'timeOff' | 'outsideHours' | null;
  /** When sharing ends by itself. */
  closesAtIso: string | null;
}

/** A business that has given no hours is always open. */
const isClosed = (window: WorkingHoursWindow) => window.configured && !window.isOpenNow;

export function decideAutoClockOn(facts: ClockOnFacts): ClockOnDecision {
  if (!facts.enabled) return { clockOn: false, reason: 'disabled' };
  if (facts.hasOpenEntry) return { clockOn: false, reason: 'alreadyClockedIn' };
  if (facts.workedThisJobToday) return { clockOn: false, reason: 'alreadyWorkedThisJob' };
  if (facts.onTimeOff) return { clockOn: false, reason: 'onTimeOff' };
  if (isClosed(facts.window)) return { clockOn: false, reason: 'outsideHours' };
  return facts.distanceMeters <= facts.arrivalRadiusMeters
    ? { clockOn: true, at: facts.at }
    : { clockOn: false, reason: 'notArrived' };
}

/** Clocks off as of the last position on site, also after hours. */
export function decideAutoClockOff(facts: ClockOffFacts): ClockOffDecision {
  const { enabled, entry, jobId, distanceMeters, arrivalRadiusMeters, lastOnSiteAt } = facts;
  if (!enabled) return { clockOff: false, reason: 'disabled' };
  if (!entry) return { clockOff: false, reason: 'notClockedIn' };
  if (entry.jobId !== jobId) return { clockOff: false, reason: 'otherJob' };
  const hasLeft = distanceMeters > departureRadiusMeters(arrivalRadiusMeters);
  if (!hasLeft) return { clockOff: false, reason: 'stillOnSite' };

  const clockIn = toMs(entry.clockIn);
  const now = toMs(facts.now);
  const at = Math.min(Math.max(toMs(lastOnSiteAt ?? ''), clockIn), now);
  if (Number.isNaN(at)) return { clockOff: false, reason: 'neverOnSite' };
  if (now - clockIn < AUTO_CLOCK_SETTLE_MS) return { clockOff: false, reason: 'tooSoon' };
  return { clockOff: true, at: new Date(at).toISOString() };
}

/** Whether a member's phone starts to share its position by itself. */
export function decideLocationSharing(facts: LocationSharingFacts): LocationSharingDecision {
  const blocked = (blockedReason: LocationSharingDecision['blockedReason']) => ({
    autoStart: false,
    blockedReason,
    closesAtIso: null,
  });
  if (!facts.shareLocationEnabled) return blocked('disabled');
  if (facts.onTimeOff) return blocked('timeOff');
  if (facts.stillClockedIn) return { autoStart: true, blockedReason: null, closesAtIso: null };
  if (isClosed(facts.window)) return blocked('outsideHours');
  return { autoStart: true, blockedReason: null, closesAtIso: facts.window.closesAtIso };
}
