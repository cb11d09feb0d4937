import { roundHalfUp } from '../money';
import { formatMinutes } from '../shifts';
import { toMs } from '../zoned-time';

export const SHORTEST_CREDIBLE_MINUTES = 5;
export const LONGEST_CREDIBLE_MINUTES = 720;
export const MIN_DURATION_SAMPLES = 3;

const STEP_MINUTES = 5;

export interface DurationRequest {
  title: string;
  /** Earlier jobs, with the time worked on each. */
  samples: readonly { title: string; minutes: number }[];
  minSamples?: number;
}

export interface DurationEstimate {
  minutes: number;
  lowMinutes: number;
  highMinutes: number;
  sampleCount: number;
}

export interface WorkedEntry {
  entryType: string;
  clockIn: string;
  clockOut?: string | null;
}

/** Titles are alike when their letters are: "Boiler service #2" is a "boiler service". */
export function jobTitleKey(title: string): string {
  return title
    .toLowerCase()
    .replace(/[^a-z\u00c0-\u024f]+/g, ' ')
    .trim();
}

export function isCredibleDuration(minutes: number): boolean {
  return minutes >= SHORTEST_CREDIBLE_MINUTES && minutes <= LONGEST_CREDIBLE_MINUTES;
}

/** How long a job of this title will take, by the middle half of the earlier ones. */
export function estimateJobDuration(request: DurationRequest): DurationEstimate | null {
  const { title, samples, minSamples = MIN_DURATION_SAMPLES } = request;
  const key = jobTitleKey(title);
  if (!key) return null;
  const durations = samples
    .filter((sample) => jobTitleKey(sample.title) === key && isCredibleDuration(sample.minutes))
    .map((sample) => sample.minutes)
    .sort((a, b) => a - b);
  if (durations.length < minSamples) return null;
  const suggest = (share: number) =>
    Math.max(roundHalfUp(quantile(durations, share) / STEP_MINUTES) * STEP_MINUTES, STEP_MINUTES);
  return {
    minutes: suggest(0.5),
    lowMinutes: suggest(0.25),
    highMinutes: suggest(0.75),
    sampleCount: durations.length,
  };
}

/** The value below which that share of the sorted ones lies, interpolated between its neighbours. */
function quantile(sorted: readonly number[], share: number): number {
  const rank = (sorted.length - 1) * share;
  const below = sorted[Math.floor(rank)] ?? 0;
  const above = sorted[Math.ceil(rank)] ?? 0;
  return below + (above - below) * (rank - Math.floor(rank));
}

export function formatDurationMinutes(minutes: number): string {
  return formatMinutes(Math.max(roundHalfUp(minutes), 0));
}

/** The time during which anybody worked: entries that overlap count once. */
export function workedMinutes(entries: readonly WorkedEntry[]): number {
  const spans = entries
    .filter((entry) => entry.entryType === 'work')
    .map((entry) => ({ start: toMs(entry.clockIn), end: toMs(entry.clockOut || '') }))
    .filter((span) => span.end > span.start)
    .sort((a, b) => a.start - b.start);
  let workedMs = 0;
  let coveredUntil = Number.NEGATIVE_INFINITY;
  for (const { start, end } of spans) {
    workedMs += Math.max(end - Math.max(start, coveredUntil), 0);
    coveredUntil = Math.max(coveredUntil, end);
  }
  return workedMs / 60_000;
}
