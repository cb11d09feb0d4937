import { useSyncExternalStore } from 'react';
import {
  type OutboxItem,
  outboxNeedsSignIn,
  outboxSnapshot,
  pendingCount,
  stalledCount,
  subscribeToOutbox,
} from '@/data/outbox';
import type { MessageKey, Translator } from '@/i18n';
import { MINUTE_MS } from '@/rules';
import { formatDate } from '@/ui';

export interface OutboxSummary {
  /** Will be sent as soon as it can be. */
  waiting: number;
  /** Stopped for good: the member has to decide. */
  stalled: number;
  /** Nothing is sent until the member signs in again. */
  needsSignIn: boolean;
}

const CALM = 300;

/** A long outbox changes with every request: nobody can read that fast, and the page has better things to do. */
function subscribeCalmly(listener: () => void): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let hasNews = false;
  function tell() {
    hasNews = false;
    timer = setTimeout(() => {
      timer = undefined;
      if (hasNews) tell();
    }, CALM);
    listener();
  }
  const stop = subscribeToOutbox(() => {
    if (timer === undefined) tell();
    else hasNews = true;
  });
  return () => {
    stop();
    clearTimeout(timer);
  };
}

const useOutboxValue = <Value>(read: () => Value): Value => useSyncExternalStore(subscribeCalmly, read, read);

/** The member's writes that have not been sent, oldest first. */
export const useOutbox = (): readonly OutboxItem[] => useOutboxValue(outboxSnapshot);

export const useOutboxSummary = (): OutboxSummary => ({
  waiting: useOutboxValue(pendingCount),
  stalled: useOutboxValue(stalledCount),
  needsSignIn: useOutboxValue(outboxNeedsSignIn),
});

const STATUS_KEYS: Record<OutboxItem['status'], MessageKey> = {
  queued: 'mobile.waiting.waitingForSignal',
  sending: 'campaigns.sending',
  'not-allowed': 'mobile.queueStatus.notAllowed',
  superseded: 'mobile.queueStatus.superseded',
  rejected: 'mobile.queueStatus.rejected',
  'needs-review': 'mobile.queueStatus.needsReview',
};

export const statusKey = ({ status }: Pick<OutboxItem, 'status'>): MessageKey => STATUS_KEYS[status];

export const describeItem = (
  { labelKey, labelValues, label = '' }: Pick<OutboxItem, 'labelKey' | 'labelValues' | 'label'>,
  t: Translator,
): string => (labelKey ? t(labelKey, labelValues) : label);

/** What the member has written, where the title may show only its beginning. */
export function writtenText({ payload }: Pick<OutboxItem, 'payload'>): string {
  if ('body' in payload) return payload.body;
  if ('patch' in payload) return String(payload.patch.inputValue ?? '');
  return ('caption' in payload && payload.caption) || '';
}

/** How long ago a write was queued; the day once that is a day or more. */
export function ageOf(queuedAt: string, t: Translator, now = Date.now()): string {
  const minutes = Math.round((now - Date.parse(queuedAt)) / MINUTE_MS);
  if (Number.isNaN(minutes)) return '';
  if (minutes < 1) return t('mobile.waiting.justNow');
  if (minutes < 60) return t('mobile.waiting.minutesAgo', { count: minutes });
  const hours = Math.floor(minutes / 60);
  if (hours < 24) return t('mobile.waiting.hoursAgo', { count: hours });
  return formatDate(queuedAt, { year: 'never' });
}

interface OutboxNotice {
  isAlarm: boolean;
  text: string;
  /** What the screen reader says. */
  spoken: string;
}

/** The one line that tells of unsent writes; a stopped one comes before all that merely wait. */
export function outboxNotice(
  { waiting, stalled, needsSignIn }: OutboxSummary,
  t: Translator,
): OutboxNotice | null {
  const say = (count: number, one: MessageKey, many: MessageKey) =>
    count === 1 ? t(one) : t(many, { count });
  if (stalled > 0) {
    return {
      isAlarm: true,
      text: say(stalled, 'mobile.offline.didNotSendOne', 'mobile.offline.didNotSendMany'),
      spoken: say(stalled, 'mobile.offline.stalledOne', 'mobile.offline.stalledMany'),
    };
  }
  if (waiting === 0) return null;
  return {
    isAlarm: false,
    text: needsSignIn
      ? say(waiting, 'mobile.offline.signInToSendOne', 'mobile.offline.signInToSendMany')
      : say(waiting, 'mobile.offline.noSignalOne', 'mobile.offline.noSignalMany'),
    spoken: say(waiting, 'mobile.offline.waitingOne', 'mobile.offline.waitingMany'),
  };
}
