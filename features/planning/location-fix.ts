import { answerWithin } from '@/data/answer-within';
import {
  askLocationPermission,
  currentPosition,
  locationPermission,
  type Position,
} from '@/platform/location';

/** Milliseconds: for the position alone, and for everything, the system's question included. */
const QUICK = { position: 5000, all: 6000 };
const PRECISE = { position: 15_000, all: 16_000 };

export type QuickFix = Pick<Position, 'latitude' | 'longitude'>;

/** A rough position for work that goes on without one; null when there is none soon. Never fails. */
export const currentFix = ({ promptIfNeeded = false } = {}): Promise<QuickFix | null> =>
  attempt(QUICK.all, null, async () => {
    if (!(await mayLocate(promptIfNeeded))) return null;
    const position = await answerWithin(QUICK.position, currentPosition('balanced'), null);
    return position && { latitude: position.latitude, longitude: position.longitude };
  });

export type PreciseFixResult =
  | { ok: true; fix: Position }
  /** The member has refused, or there is no position to be had. */
  | { ok: false; reason: 'denied' | 'unavailable' };

const UNAVAILABLE: PreciseFixResult = { ok: false, reason: 'unavailable' };

/** The best position that the device can give, or why there is none. Never fails. */
export const preciseFix = (): Promise<PreciseFixResult> =>
  attempt(PRECISE.all, UNAVAILABLE, async () => {
    if (!(await mayLocate(true))) return { ok: false, reason: 'denied' };
    const fix = await answerWithin(PRECISE.position, currentPosition('high'), null);
    return fix ? { ok: true, fix } : UNAVAILABLE;
  });

/** What `find` comes up with, or the other answer when it fails or takes too long. */
const attempt = <Answer>(limit: number, otherwise: Answer, find: () => Promise<Answer>): Promise<Answer> =>
  answerWithin(
    limit,
    find().catch(() => otherwise),
    otherwise,
  );

async function mayLocate(mayAsk: boolean): Promise<boolean> {
  const { granted, canAsk } = await locationPermission();
  return granted || (canAsk && mayAsk && (await askLocationPermission()).granted);
}
