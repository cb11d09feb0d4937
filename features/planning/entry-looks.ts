import type { MessageKey } from '@/i18n';
import type { BadgeTone, IconName } from '@/ui';
import type { TimeEntryType } from './time-clock';

interface EntryLook {
  status: MessageKey;
  icon: IconName;
  tone: BadgeTone;
}

/** How each kind of running time is called and shown. */
export const ENTRY_LOOKS: Record<TimeEntryType, EntryLook> = {
  work: { status: 'dashboard.clockWidget.onTheClock', icon: 'time', tone: 'success' },
  break: { status: 'dashboard.clockWidget.onBreak', icon: 'cafe', tone: 'warning' },
  travel: { status: 'dashboard.clockWidget.travelling', icon: 'car', tone: 'success' },
};
