import { useSyncExternalStore } from 'react';
import { outboxNeedsSignIn, subscribeToOutbox } from '@/data/outbox';
import { useUnsentCount } from '@/data/sending/unsent';
import type { MessageKey, Translator } from '@/i18n';
import { MINUTE_MS } from '@/rules';
import { formatDate } from '@/ui';

interface OutboxSummary {
  /** Will be sent as soon as it can be. */
  waiting: number;
  /** The member has to decide. */
  stopped: number;
  /** Nothing is sent until the member signs in again. */
  needsSignIn: boolean;
}

export const useOutboxSummary = (): OutboxSummary => ({
  ...useUnsentCount(),
  needsSignIn: useSyncExternalStore(subscribeToOutbox, outboxNeedsSignIn),
});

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
  { waiting, stopped, needsSignIn }: OutboxSummary,
  t: Translator,
): OutboxNotice | null {
  const say = (count: number, one: MessageKey, many: MessageKey) =>
    count === 1 ? t(one) : t(many, { count });
  if (stopped > 0) {
    return {
      isAlarm: true,
      text: say(stopped, 'mobile.offline.didNotSendOne', 'mobile.offline.didNotSendMany'),
      spoken: say(stopped, 'mobile.offline.stalledOne', 'mobile.offline.stalledMany'),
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
