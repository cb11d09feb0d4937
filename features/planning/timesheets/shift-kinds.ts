import type { MessageKey } from '@/i18n';
import type { ShiftKind } from '@/rules';

export const KIND_LABELS = {
  work: 'reports.timesheetsPage.typeWork',
  job: 'reports.timesheetsPage.typeJob',
  break: 'reports.timesheetsPage.typeBreak',
  travel: 'reports.timesheetsPage.typeTravel',
} satisfies Record<ShiftKind, MessageKey>;
