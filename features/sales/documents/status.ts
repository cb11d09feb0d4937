import type { MessageKey } from '@/i18n';
import { ESTIMATE_STATUSES, INVOICE_STATUSES } from '@/rules/statuses';
import type { BadgeTone } from '@/ui';

const TONES: Partial<Record<string, BadgeTone>> = {
  paid: 'success',
  approved: 'success',
  overdue: 'danger',
  declined: 'danger',
  partial: 'warning',
  sent: 'warning',
};

const LABELS = new Map<string, MessageKey>([
  ...INVOICE_STATUSES.map((status) => [`invoice ${status}`, `invoices.status.${status}`] as const),
  ...ESTIMATE_STATUSES.map((status) => [`estimate ${status}`, `estimates.statusLabels.${status}`] as const),
]);

/** How the badge of an estimate or invoice reads and looks. */
export const documentStatus = (kind: 'invoice' | 'estimate', status: string) => ({
  label: LABELS.get(`${kind} ${status}`) ?? 'common.status',
  tone: TONES[status] ?? ('neutral' as const),
});
