import { type KeyedMessage, message } from '@/i18n';
import { roundHalfUp } from '../money';
import { addMinutes, type Instant, toMs } from '../zoned-time';
import type { AutomationDelay } from './automation-vocabulary';

export interface StepTiming {
  dueAt: string;
  /** The job was booked closer than the wait. */
  ranLate: boolean;
}

/** The key stands below "automations.delay." in the catalogue. */
export interface DescribedLength {
  key: 'oneMinute' | 'minutes' | 'oneHour' | 'hours' | 'oneDay' | 'days';
  values: { count: number };
}

export type DescribedDelay =
  | { key: 'immediate' }
  | { key: 'after' | 'before'; values: { lengthKey: DescribedLength['key']; count: number } };

export interface AssignmentCandidate {
  name: string;
  workload: number;
  unavailableReason?: string | null;
}

interface StageChange {
  toStage?: string | null;
}

export function triggerMatches(setting: StageChange, event: StageChange): boolean {
  return !setting.toStage || setting.toStage === event.toStage;
}

/** When the step falls due; null when it counts back from an appointment that the job does not have. */
export function actionTiming(
  delay: AutomationDelay,
  readyAt: Instant,
  appointmentStart: Instant | null | undefined,
  now: Instant,
): StepTiming | null {
  if (delay.mode === 'immediate') return { dueAt: addMinutes(readyAt, 0), ranLate: false };
  const wait = Math.max(delay.minutes ?? 0, 0);
  if (delay.mode === 'after') return { dueAt: addMinutes(readyAt, wait), ranLate: false };
  if (Number.isNaN(toMs(appointmentStart ?? ''))) return null;
  const dueAt = addMinutes(appointmentStart ?? '', -wait);
  return toMs(dueAt) <= toMs(now) ? { dueAt: addMinutes(now, 0), ranLate: true } : { dueAt, ranLate: false };
}

export function describeMinutes(minutes: number): DescribedLength {
  const length = (one: DescribedLength['key'], many: DescribedLength['key'], count: number) => ({
    key: count === 1 ? one : many,
    values: { count },
  });
  if (minutes < 60) return length('oneMinute', 'minutes', minutes);
  if (minutes % 1440 === 0) return length('oneDay', 'days', minutes / 1440);
  if (minutes % 60 === 0) return length('oneHour', 'hours', minutes / 60);
  return { key: 'hours', values: { count: roundHalfUp(minutes / 6) / 10 } };
}

export function describeDelay({ mode, minutes }: AutomationDelay): DescribedDelay {
  if (mode === 'immediate') return { key: 'immediate' };
  const { key: lengthKey, values } = describeMinutes(minutes ?? 0);
  return { key: mode === 'after' ? 'after' : 'before', values: { lengthKey, count: values.count } };
}

/** Picks the members with the least to do among those who are free, and says how it went. */
export function chooseAvailableMembers<Member extends AssignmentCandidate>(
  candidates: readonly Member[],
  count: number,
): { chosen: Member[]; detail: KeyedMessage } {
  const wanted = Math.max(Math.floor(count), 1);
  const chosen = candidates
    .filter((member) => !member.unavailableReason)
    .sort((a, b) => a.workload - b.workload || a.name.localeCompare(b.name))
    .slice(0, wanted);
  return { chosen, detail: assignmentDetail(candidates, chosen, wanted) };
}

function assignmentDetail(
  candidates: readonly AssignmentCandidate[],
  chosen: readonly AssignmentCandidate[],
  wanted: number,
): KeyedMessage {
  const got = chosen.length;
  const names = chosen.map(({ name }) => name).join(', ');
  if (got >= wanted) return message('errors.automations.assignedAll', { names });
  if (got > 0) {
    return message('errors.automations.assignedSome', { wanted, got, candidates: candidates.length, names });
  }
  if (candidates.length === 0) return message('errors.automations.nobodyToChooseFrom');
  const reasons = candidates.map(({ name, unavailableReason }) => `${name} (${unavailableReason ?? ''})`);
  return message('errors.automations.nobodyFree', { reasons: reasons.join(', ') });
}
