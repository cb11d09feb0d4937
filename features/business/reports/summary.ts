import type { MoneyDocument } from '@/features/sales/documents/documents';
import { addMonths, isInvoiceOverdue, startOfMonth, zonedDateOf } from '@/rules';
import { daysBetween } from '@/rules/days-between';

/** All amounts are whole cents. */
export interface ReportSummary {
  collectedThisMonth: number;
  collectedLastMonth: number;
  invoicedThisMonth: number;
  invoicesThisMonth: number;
  outstanding: number;
  overdueCount: number;
  overdueCents: number;
  /** Null when nothing is overdue. */
  oldestOverdueDays: number | null;
  topDebtors: { name: string; cents: number }[];
  openEstimates: number;
  openEstimateCents: number;
  approvedThisMonth: number;
  approvedThisMonthCents: number;
  decidedThisMonth: number;
}

/** A document as the figures read it: its moments are days. */
type DatedDocument = Pick<
  MoneyDocument,
  'status' | 'totalCents' | 'paidCents' | 'outstandingCents' | 'customerName' | 'dueAt' | 'createdAt'
>;

/** The days are those of the business's own calendar. */
export const datedIn = (zone: string, documents: readonly MoneyDocument[] = []): DatedDocument[] =>
  documents.map((document) => ({
    ...document,
    // One that was paid in part keeps a status of its own past its day.
    status: document.kind === 'invoice' && isInvoiceOverdue(document) ? 'overdue' : document.status,
    createdAt: zonedDateOf(document.createdAt, zone),
    dueAt: document.dueAt && zonedDateOf(document.dueAt, zone),
  }));

const MOST_DEBTORS = 5;

/** What a month has brought so far. Invoices come newest first; `today` is a day of the month. */
export function summarise(
  invoices: readonly DatedDocument[],
  estimates: readonly DatedDocument[],
  today: string,
): ReportSummary {
  const thisMonth = startOfMonth(today);
  const lastMonth = addMonths(today, -1);
  const raised = invoices.filter((invoice) => invoice.createdAt >= thisMonth);
  const raisedBefore = invoices.filter(({ createdAt }) => createdAt >= lastMonth && createdAt < thisMonth);
  const owed = invoices.filter((invoice) => invoice.status !== 'draft' && owedOn(invoice) > 0);
  const overdue = owed.filter(({ status }) => status === 'overdue');
  const [oldestDue] = overdue.flatMap(({ dueAt }) => dueAt ?? []).sort();

  const open = estimates.filter(({ status }) => status === 'sent');
  const ofThisMonth = estimates.filter(({ createdAt }) => createdAt >= thisMonth);
  const approved = ofThisMonth.filter(({ status }) => status === 'approved');
  const declined = ofThisMonth.filter(({ status }) => status === 'declined');

  return {
    collectedThisMonth: sum(raised, collectedOn),
    collectedLastMonth: sum(raisedBefore, collectedOn),
    invoicedThisMonth: sum(raised, totalOf),
    invoicesThisMonth: raised.length,
    outstanding: sum(owed, owedOn),
    overdueCount: overdue.length,
    overdueCents: sum(overdue, owedOn),
    oldestOverdueDays: oldestDue === undefined ? null : Math.max(0, daysBetween(oldestDue, today)),
    topDebtors: debtorsOf(owed).slice(0, MOST_DEBTORS),
    openEstimates: open.length,
    openEstimateCents: sum(open, totalOf),
    approvedThisMonth: approved.length,
    approvedThisMonthCents: sum(approved, totalOf),
    decidedThisMonth: approved.length + declined.length,
  };
}

const totalOf = ({ totalCents }: DatedDocument) => totalCents;
const owedOn = ({ outstandingCents }: DatedDocument) => outstandingCents ?? 0;
const collectedOn = ({ paidCents }: DatedDocument) => paidCents;

const sum = (documents: readonly DatedDocument[], centsOf: (document: DatedDocument) => number) =>
  documents.reduce((total, document) => total + centsOf(document), 0);

/** Who owes the most comes first. */
function debtorsOf(owed: readonly DatedDocument[]) {
  const totals = new Map<string, number>();
  for (const invoice of owed) {
    totals.set(invoice.customerName, (totals.get(invoice.customerName) ?? 0) + owedOn(invoice));
  }
  return [...totals].map(([name, cents]) => ({ name, cents })).sort((a, b) => b.cents - a.cents);
}
