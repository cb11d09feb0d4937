import type { MessageKey } from '@/i18n';
import type { BadgeTone } from '@/ui';

const STATUSES: Record<string, { label: MessageKey; tone: BadgeTone } | undefined> = {
  pending: { label: 'maintenancePlans.agreement.statusPending', tone: 'warning' },
  active: { label: 'maintenancePlans.agreement.statusActive', tone: 'success' },
  lapsed: { label: 'maintenancePlans.agreement.statusLapsed', tone: 'warning' },
};

/** How an agreement's badge looks; any other state has ended it. */
export const agreementStatus = (status: string) =>
  STATUSES[status] ?? { label: 'maintenancePlans.agreement.statusCancelled', tone: 'neutral' };
