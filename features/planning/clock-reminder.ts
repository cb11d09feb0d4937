import { useEffect } from 'react';
import { createLine } from '@/data/in-turn';
import { type MessageKey, translateNow } from '@/i18n';
import { notificationPermission } from '@/platform/notifications';
import { clearStickyNotice, showStickyNotice } from '@/platform/sticky-notice';
import { formatTime } from '@/ui';
import type { OpenTimeEntry, TimeEntryType } from './time-clock';

const NOTICE = 'clocked-in';

const TITLES = {
  work: 'mobile.clockNotification.onTheClock',
  break: 'mobile.clockNotification.onABreak',
  travel: 'mobile.clockNotification.travelling',
} satisfies Record<TimeEntryType, MessageKey>;

/** Reminds the member in the phone's notification shade that their time runs, also while the app is closed. */
export function useClockReminder(entry: OpenTimeEntry | null): void {
  const { entryType, jobTitle, clockIn } = entry ?? {};
  useEffect(() => {
    if (entryType && clockIn) showClockedIn({ entryType, jobTitle, since: clockIn });
    else clearClockedIn();
  }, [entryType, jobTitle, clockIn]);
}

interface ClockNotice {
  entryType: TimeEntryType;
  jobTitle: string | null | undefined;
  since: string;
}

/** A notice that is still being made ready would otherwise appear after it was taken away. */
const inTurn = createLine();

const attempt = (step: () => Promise<void>) => void inTurn(step).catch(() => undefined);

function showClockedIn({ entryType, jobTitle, since }: ClockNotice): void {
  attempt(async () => {
    if (!(await notificationPermission()).granted) return;
    const time = formatTime(since);
    await showStickyNotice({
      id: NOTICE,
      title: translateNow(TITLES[entryType]),
      body: [jobTitle, time && translateNow('mobile.clockNotification.since', { time })]
        .filter(Boolean)
        .join(' · '),
      channel: { id: 'clock', name: translateNow('mobile.clockNotification.channel') },
    });
  });
}

const clearClockedIn = () => attempt(() => clearStickyNotice(NOTICE));
