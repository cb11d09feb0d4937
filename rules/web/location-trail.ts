import { roundHalfUp } from '../money';
import { haversineDistanceMeters } from './distances';

/** A position that a member's phone reported; a trail holds them oldest first. */
export interface TrailPoint {
  jobId: string | null;
  jobTitle: string | null;
  createdAt: string;
  latitude: number;
  longitude: number;
}

/** Points in a row that were reported for one job, or for none. */
export interface JobStretch {
  jobId: string | null;
  jobTitle: string | null;
  fromIso: string;
  toIso: string;
  points: number;
}

export interface TrailSummary {
  firstAt: string | null;
  lastAt: string | null;
  straightLineMeters: number;
  jobsVisited: number;
}

/** A job that was visited twice, with another one between, has two stretches. */
export function groupTrailByJob(points: readonly TrailPoint[]): JobStretch[] {
  const stretches: JobStretch[] = [];
  for (const { jobId, jobTitle, createdAt } of points) {
    const last = stretches.at(-1);
    if (last && last.jobId === jobId) {
      last.toIso = createdAt;
      last.points += 1;
    } else {
      stretches.push({ jobId, jobTitle, fromIso: createdAt, toIso: createdAt, points: 1 });
    }
  }
  return stretches;
}

/** The points at which a new stretch begins. */
export function jobMarkerPoints<Point extends TrailPoint>(points: readonly Point[]): Point[] {
  return points.filter((point, index) => index === 0 || point.jobId !== points[index - 1]?.jobId);
}

export function summariseTrail(points: readonly TrailPoint[]): TrailSummary {
  const meters = points.reduce((total, to, index) => {
    const from = points[index - 1] ?? to;
    return total + haversineDistanceMeters(from.latitude, from.longitude, to.latitude, to.longitude);
  }, 0);
  return {
    firstAt: points[0]?.createdAt ?? null,
    lastAt: points.at(-1)?.createdAt ?? null,
    straightLineMeters: roundHalfUp(meters),
    jobsVisited: new Set(points.map((point) => point.jobId)).size,
  };
}

/** "850 m" or "1.3 km", in every language alike. */
export function formatDistance(meters: number): string {
  return meters < 1000 ? `${roundHalfUp(meters)} m` : `${(meters / 1000).toFixed(1)} km`;
}
