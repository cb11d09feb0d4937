import { roundHalfUp } from '../money';

export const DEFAULT_ARRIVAL_RADIUS_METERS = 150;
export const ARRIVAL_RADIUS_MIN_METERS = 50;
export const ARRIVAL_RADIUS_MAX_METERS = 1000;

const EARTH_DIAMETER_METERS = 12_742_000;

/** How near to a job's address counts as arrived, from whatever the business has stored. */
export function resolveArrivalRadiusMeters(value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return DEFAULT_ARRIVAL_RADIUS_METERS;
  return Math.min(Math.max(roundHalfUp(value), ARRIVAL_RADIUS_MIN_METERS), ARRIVAL_RADIUS_MAX_METERS);
}

/** Leaving takes twice the distance, so that a position at the edge doesn't flicker between the two. */
export function departureRadiusMeters(arrivalRadius: number): number {
  return arrivalRadius * 2;
}

const toRadians = (degrees: number) => (degrees * Math.PI) / 180;

/** The distance along the ground between two positions in decimal degrees. */
export function haversineDistanceMeters(
  latitude1: number,
  longitude1: number,
  latitude2: number,
  longitude2: number,
): number {
  const acrossLatitude = Math.sin(toRadians(latitude2 - latitude1) / 2) ** 2;
  const acrossLongitude = Math.sin(toRadians(longitude2 - longitude1) / 2) ** 2;
  const parallels = Math.cos(toRadians(latitude1)) * Math.cos(toRadians(latitude2));
  // Rounding can lift it a hair above 1 for opposite ends of the earth.
  const a = Math.min(acrossLatitude + parallels * acrossLongitude, 1);
  return EARTH_DIAMETER_METERS * Math.atan2(Math.sqrt(a), Math.sqrt(1 - a));
}
