import { addDays, DAY_MS } from '../day-keys';
import { isValidTimeZone } from '../time-zones';
import { endOfZonedDayExclusive, type Instant, toMs, zonedDateOf } from '../zoned-time';

const MAX_TERM_DAYS = 365;

/** The last millisecond of the due day on the business's clocks; null when the issue moment is unreadable. */
export function invoiceDueAt(issuedAt: Instant, paymentTermDays: unknown, zone = 'UTC'): string | null {
  const knownZone = isValidTimeZone(zone) ? zone : 'UTC';
  const issueDay = zonedDateOf(issuedAt, knownZone);
  if (!issueDay) return null;
  const dueDay = addDays(issueDay, termDays(paymentTermDays));
  return new Date(toMs(endOfZonedDayExclusive(dueDay, knownZone)) - 1).toISOString();
}

function termDays(days: unknown): number {
  if (typeof days !== 'number' || !Number.isFinite(days)) return 0;
  return Math.min(Math.max(Math.trunc(days), 0), MAX_TERM_DAYS);
}

export interface InvoiceDue {
  status: string;
  dueAt?: string | null;
  now?: Instant;
}

/** Milliseconds since the invoice fell due; NaN when it has no readable due moment. */
function overdueMs({ dueAt, now = Date.now() }: InvoiceDue): number {
  return dueAt ? toMs(now) - toMs(dueAt) : Number.NaN;
}

export function isInvoiceOverdue(invoice: InvoiceDue): boolean {
  if (invoice.status === 'overdue') return true;
  const isOwed = invoice.status === 'sent' || invoice.status === 'partial';
  return isOwed && overdueMs(invoice) > 0;
}

export function invoiceDaysOverdue(invoice: InvoiceDue): number {
  const ms = overdueMs(invoice);
  return isInvoiceOverdue(invoice) && ms > 0 ? Math.floor(ms / DAY_MS) : 0;
}
