/*
 * Works out the dashboard's money figures, along with the job and hour counts shown beside them. A
 * widget takes the scene, queries one business's rows and returns a payload whose currency values
 * are in cents. Two helpers keep widgets in agreement: moneyReceived adds up payments for whatever
 * window it is given, and owed supplies both views of unpaid invoices. Totals of invoices and
 * estimates come from the shared rules, not from SQL.
 */
import { message } from '@/i18n';
import {
  calendarMonth,
  type DocumentAmounts,
  formatMonthLabel,
  type InvoiceAmounts,
  invoiceTotals,
  isInvoiceOverdue,
  type LineItem,
  ledgerCashTotal,
  type PaymentLedgerEntry,
  startOfWeek,
  startOfZonedDay,
  storedEstimateTotals,
  toCents,
  type ZonedWindow,
} from '@/rules';
import { closeBooks } from '../accounting';
import type { Scene, Widget } from './scene';

/**
 * The window is half open: a payment at the very start counts, one at the very end belongs to the
 * next window, so adjoining windows share no payment. The join is there because the business is
 * known from the invoice.
 */
async function moneyReceived({ sql, businessId }: Scene, { startIso, endIsoExclusive }: ZonedWindow) {
  const entries = await sql.query<PaymentLedgerEntry>(
    `select kind, payment.amount from invoice_payments payment join invoices on invoices.id = invoice_id
     where business_id = $1 and paid_at >= $2 and paid_at < $3`,
    [businessId, startIso, endIsoExclusive],
  );
  // The ledger is totalled first and converted to cents once.
  return toCents(ledgerCashTotal(entries));
}

export const revenueCollected: Widget = async (scene) => ({
  kind: 'stat',
  value: await moneyReceived(scene, scene.month),
  format: 'currency',
  caption: formatMonthLabel(scene.today, scene.locale),
});

/** As the accounts of the month have it. */
export const profit: Widget = async (scene) => {
  const { sql, businessId, today, locale } = scene;
  const { profitCents } = (await closeBooks(sql, businessId, calendarMonth(today))).profit;
  // A loss is marked bad; a result of exactly 0 cents counts as good.
  return {
    kind: 'stat',
    value: profitCents,
    format: 'currency',
    caption: formatMonthLabel(today, locale),
    tone: profitCents < 0 ? 'bad' : 'good',
  };
};

export const expensesThisMonth: Widget = async ({ sql, businessId, today, t }) => {
  // Compares calendar months and not the scene's window, so an expense dated the 25th already
  // counts on the 10th. The coalesce turns a month without expenses into 0 instead of null.
  const [sum] = await sql.query<{ total: number }>(
    `select coalesce(sum(amount), 0) as total from business_expenses
     where business_id = $1 and date_trunc('month', expense_date) = date_trunc('month', $2::date)`,
    [businessId, today],
  );
  return {
    kind: 'stat',
    value: toCents(sum?.total ?? 0),
    format: 'currency',
    caption: t('common.period.thisMonth'),
  };
};

/**
 * Field names follow the columns selected in owed, so the two have to change together.
 */
interface OpenInvoice extends InvoiceAmounts {
  amount_paid: number | null;
  due_at: string | null;
}

async function owed({ sql, businessId }: Scene) {
  const invoices = await sql.query<OpenInvoice>(
    `select status, line_items, discount, tax_rate, tax_treatment, subtotal_cents, tax_cents, total_cents,
       amount_paid, due_at
     from invoices where business_id = $1 and status in ('sent', 'partial', 'overdue')`,
    [businessId],
  );
  // The floor of 0 applies per invoice, before adding up: one of 10000 cents with 12000 paid
  // leaves 0, not -2000, and so cannot hide what is owed on another. No recorded payment counts as
  // 0 paid.
  const left = invoices.map((invoice) => ({
    cents: Math.max(invoiceTotals(invoice).totalCents - toCents(invoice.amount_paid ?? 0), 0),
    isOverdue: isInvoiceOverdue({ status: invoice.status, dueAt: invoice.due_at }),
  }));
  // The open count takes in an invoice in these statuses even when nothing is left to pay on it.
  return {
    open: left.length,
    overdue: left.filter(({ isOverdue }) => isOverdue).length,
    openCents: left.reduce((total, { cents }) => total + cents, 0),
  };
}

export const outstandingBalance: Widget = async (scene) => {
  const { openCents, overdue } = await owed(scene);
  // With nothing overdue there is no caption, and the tone below stays neutral.
  const caption = overdue > 0 ? `${scene.t('dashboard.invoicesOverview.overdue')}: ${overdue}` : null;
  return {
    kind: 'stat',
    value: openCents,
    format: 'currency',
    caption,
    tone: overdue > 0 ? 'warn' : 'default',
  };
};

export const invoicesOverview: Widget = async (scene) => {
  const { open, overdue, openCents } = await owed(scene);
  return {
    kind: 'figures',
    figures: [
      { label: message('dashboard.invoicesOverview.open'), value: open },
      { label: message('dashboard.invoicesOverview.overdue'), value: overdue },
      { label: message('dashboard.outstandingBalance'), value: openCents, format: 'currency' },
    ],
  };
};

export const estimatesOverview: Widget = async ({ sql, businessId }) => {
  const sent = await sql.query<DocumentAmounts<LineItem>>(
    `select line_items, discount, tax_rate, tax_treatment from estimates
     where business_id = $1 and status = 'sent'`,
    [businessId],
  );
  // The query brings the parts of an estimate, not its total, so the total is worked out for each
  // one before they are added up.
  const totals = sent.map((estimate) => storedEstimateTotals(estimate).totalCents);
  return {
    kind: 'figures',
    figures: [
      { label: message('errors.dashboard.waitingOnAnAnswer'), value: sent.length },
      {
        label: message('errors.dashboard.onTheBooks'),
        value: totals.reduce((sum, cents) => sum + cents, 0),
        format: 'currency',
      },
    ],
  };
};

export const thisWeek: Widget = async (scene) => {
  const { sql, businessId, today, zone, day } = scene;
  // Runs from the start of the week to the end of today, so jobs scheduled for tomorrow are not in
  // the count yet.
  const week = { startIso: startOfZonedDay(startOfWeek(today), zone), endIsoExclusive: day.endIsoExclusive };
  const values = [businessId, week.startIso, week.endIsoExclusive];
  // An entry belongs to the week by its clock_in. One still open has no clock_out, so its
  // difference is null and the sum passes over it. An empty entry_type counts as work. Rounding
  // comes after the sum: two entries of 40 minutes make 80 minutes and show as 1 hour, where
  // rounding each would show 2.
  const [counts] = await sql.query<{ jobs: number; hours: number }>(
    `select
       (select count(*) from jobs where business_id = $1 and scheduled_start >= $2 and scheduled_start < $3) as jobs,
       (select coalesce(round(extract(epoch from sum(clock_out - clock_in)) / 3600), 0)
        from time_entries where business_id = $1 and clock_in >= $2 and clock_in < $3
          and coalesce(entry_type, 'work') = 'work') as hours`,
    values,
  );
  return {
    kind: 'figures',
    figures: [
      { label: message('nav.jobs'), value: counts?.jobs ?? 0 },
      { label: message('reports.timesheetsPage.hours'), value: counts?.hours ?? 0 },
      {
        label: message('dashboard.revenueCollected'),
        value: await moneyReceived(scene, week),
        format: 'currency',
      },
    ],
  };
};

export const reportsSummary: Widget = async (scene) => {
  const { sql, businessId, month } = scene;
  // Goes by when the job was created, whatever day it is scheduled for.
  const [jobs] = await sql.query<{ made: number }>(
    `select count(*) as made from jobs where business_id = $1 and created_at >= $2 and created_at < $3`,
    [businessId, month.startIso, month.endIsoExclusive],
  );
  // Uses the same helper and window as revenueCollected, so both show the same amount.
  return {
    kind: 'figures',
    figures: [
      {
        label: message('dashboard.reportsSummary.revenueThisMonth'),
        value: await moneyReceived(scene, month),
        format: 'currency',
      },
      { label: message('dashboard.reportsSummary.newJobsThisMonth'), value: jobs?.made ?? 0 },
    ],
  };
};
