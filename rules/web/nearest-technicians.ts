import { DAY_MS } from '../day-keys';
import { roundHalfUp } from '../money';
import { type Instant, toMs } from '../zoned-time';
import { haversineDistanceMeters } from './distances';

/** Who is further away than this is not asked about: each driving time costs a route lookup. */
export const NEAREST_PREFILTER_METERS = 60_000;
export const TRAVEL_CACHE_TTL_DAYS = 30;

interface Position {
  lat: number;
  lng: number;
}

interface Ranked {
  /** Null when no driving time is known. */
  driveMinutes: number | null;
  straightLineMeters: number;
}

/** The place under which a driving time is kept: about 111 m tall. */
export function travelCell(latitude: number, longitude: number): string {
  return `${latitude.toFixed(3)},${longitude.toFixed(3)}`;
}

export function isTravelCacheFresh(computedAt: string, now: Instant = Date.now()): boolean {
  return toMs(now) - toMs(computedAt) < TRAVEL_CACHE_TTL_DAYS * DAY_MS;
}

/** The candidates within reach of the target, nearest first. */
export function shortlistByStraightLine<Candidate extends Position>(
  candidates: readonly Candidate[],
  target: Position,
  limit?: number,
): (Candidate & { straightLineMeters: number })[] {
  return candidates
    .map((candidate) => ({
      ...candidate,
      straightLineMeters: roundHalfUp(
        haversineDistanceMeters(candidate.lat, candidate.lng, target.lat, target.lng),
      ),
    }))
    .filter((candidate) => candidate.straightLineMeters <= NEAREST_PREFILTER_METERS)
    .sort((a, b) => a.straightLineMeters - b.straightLineMeters)
    .slice(0, limit);
}

/** The shortest drive first; who has no driving time follows, by distance. */
export function rankByDriveTime<Candidate extends Ranked>(candidates: readonly Candidate[]): Candidate[] {
  return [...candidates].sort((a, b) => {
    if (a.driveMinutes !== null && b.driveMinutes !== null) return a.driveMinutes - b.driveMinutes;
    if (a.driveMinutes === null && b.driveMinutes === null)
      return a.straightLineMeters - b.straightLineMeters;
    return a.driveMinutes === null ? 1 : -1;
  });
}
