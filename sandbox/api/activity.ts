/*
 * Serves a business's activity feed, newest first, a page at a time. Each kind of activity has its
 * own query in RECORDS, and all of them yield the same basic columns, so one wrapper can filter,
 * sort and limit any of them. The lists of the permitted kinds are merged, cut to a page and
 * returned with a cursor for the next one. Pages are divided by moment, not by row, so entries
 * that share a moment must stay together.
 */
import { z } from 'zod';
import { type KeyedMessage, message } from '@/i18n';
import {
  ACTIVITY_PERMISSIONS,
  type ActivityEntry,
  type ActivityKind,
  formatCurrency,
  mergeActivity,
  nextActivityCursor,
} from '@/rules';
import type { MemberCall, Route } from './frame';
import { badRequest } from './refusal';

export const activityRoutes: Route[] = [['GET', '/activity', 'member', readActivity]];

/**
 * The least number of entries in a page that is followed by another; entries sharing the last
 * moment can make it longer.
 */
const PAGE = 30;

/** Gives id, at, the record that it leads to, and what the entry says of it. */
const RECORDS: Record<ActivityKind, string> = {
  job_created: `select id, created_at as at, id as link, title as name, '#' || number as detail
    from jobs where business_id = $1`,
  job_arrived: `select distinct on (job.id) entry.id, clock_in as at, job.id as link, title as name,
      '#' || job.number as detail
    from time_entries entry join jobs job on job.id = job_id
    where job.business_id = $1 and entry_type = 'work' order by job.id, clock_in`,
  estimate_sent: `select estimate.id, estimate.created_at as at, estimate.id as link, full_name as name
    from estimates estimate left join customers on customers.id = customer_id
    where estimate.business_id = $1 and status <> 'draft'`,
  estimate_approved: `select estimate.id, signed_at as at, estimate.id as link, full_name as name
    from estimates estimate left join customers on customers.id = customer_id
    where estimate.business_id = $1 and status = 'approved'`,
  invoice_raised: `select invoice.id, invoice.created_at as at, invoice.id as link, full_name as name, number,
      total_cents as cents
    from invoices invoice left join customers on customers.id = customer_id
    where invoice.business_id = $1 and status <> 'draft'`,
  payment_received: `select payment.id, paid_at as at, invoice.id as link, full_name as name, number,
      round(amount * 100) as cents
    from invoice_payments payment join invoices invoice on invoice.id = invoice_id
    left join customers on customers.id = customer_id
    where invoice.business_id = $1 and kind = 'payment'`,
  customer_added: `select id, created_at as at, id as link, full_name as name
    from customers where business_id = $1 and deleted_at is null`,
  plan_started: `select plan.id, started_on::timestamp at time zone timezone as at, customer_id as link,
      full_name as name, plan_name as detail
    from customer_maintenance_plans plan join customers on customers.id = customer_id
    join businesses on businesses.id = plan.business_id
    where plan.business_id = $1 and plan.status <> 'pending'`,
  review_received: `select review.id, review.created_at as at, review.id as link, full_name as name, rating
    from reviews review join customers on customers.id = customer_id where review.business_id = $1`,
};
/**
 * Follows the key order of RECORDS, which is thus also the order of availableKinds in the answer.
 */
const KINDS = Object.keys(RECORDS) as ActivityKind[];

/**
 * The optional fields come from some queries only. `number` is selected for invoices and payments
 * alone; jobs put theirs into `detail`, and titleOf relies on that difference.
 */
interface Found {
  id: string;
  at: string;
  link: string;
  name: string | null;
  number?: number | null;
  detail?: string | null;
  cents?: number | null;
  rating?: number;
}

interface Business {
  timezone: string | null;
  currency: string | null;
  language: string | null;
}

const view = z.object({
  kind: z.enum(KINDS).optional(),
  before: z.iso.datetime({ offset: true }).optional(),
});

async function readActivity({ db, member, query }: MemberCall) {
  const asked = view.safeParse(Object.fromEntries(query));
  if (!asked.success) throw badRequest('errors.validation.checkTheForm');
  const { kind: wanted, before } = asked.data;
  const [business] = await db.query<Business>(
    `select timezone, currency, language from businesses where id = $1`,
    [member.businessId],
  );
  // Does not depend on the kind asked for, so the client can go on offering every permitted kind
  // while one is selected.
  const availableKinds = KINDS.filter((kind) => member.permissions.includes(ACTIVITY_PERMISSIONS[kind]));
  // Each kind fetches a full page of its own, since the newest entries may all be of one kind.
  // Without `before` the limit is now(), which keeps out a plan that starts next week. A record
  // whose `at` is null, such as an approved estimate without signed_at, fails the comparison and
  // is left out.
  const readKind = async (kind: ActivityKind) => {
    // All of one moment come together: the next page begins before it.
    const found = await db.query<Found>(
      `select * from (${RECORDS[kind]}) found where at < coalesce($2, now())
       order by at desc fetch first ${PAGE} rows with ties`,
      [member.businessId, before],
    );
    return found.map((record) => toEntry(kind, record, business));
  };
  // Asking for a kind that the member may not read leaves no query to run and gives an empty page,
  // not a refusal.
  const lists = await Promise.all(availableKinds.filter((kind) => !wanted || kind === wanted).map(readKind));
  // Merged without a limit, because a cut at 30 could split entries of the same moment.
  const newest = mergeActivity(lists, Number.POSITIVE_INFINITY);
  const last = newest[PAGE - 1];
  // If the 29th to 32nd entries share a moment, the 30th sets the bound and all 32 are kept. The
  // next page asks for strictly earlier ones, so a plain cut would lose two. The comparison is
  // between texts, so `at` needs one format across the kinds.
  const entries = last ? newest.filter(({ at }) => at >= last.at) : newest;
  return {
    entries,
    timezone: business?.timezone ?? 'UTC',
    availableKinds,
    nextCursor: nextActivityCursor(entries, PAGE),
  };
}

/**
 * `id` names the event and `linkId` the record to open: for a payment they are the payment and its
 * invoice.
 */
function toEntry(kind: ActivityKind, found: Found, business?: Business): ActivityEntry & { linkId: string } {
  const { id, at, link: linkId, cents, rating } = found;
  // Only a missing amount is left out; an amount of 0 cents is still shown.
  const amount =
    cents == null ? undefined : formatCurrency(cents, business?.currency ?? undefined, business?.language);
  // A rating comes first, then the query's own detail, then the amount. A new customer has none of
  // them, so detail stays undefined.
  const detail = rating ? message('reviews.ratingLabel', { rating }) : (found.detail ?? amount);
  return { kind, id, at, linkId, title: titleOf(found), detail };
}

function titleOf({ name, number }: Found): string | KeyedMessage {
  // Without a number the entry is no invoice or payment, and the name stands alone: a job's title
  // or a customer's name.
  if (number == null) return name ?? message('activity.entry.aCustomer');
  return name
    ? message('activity.entry.invoiceFor', { number, name })
    : message('activity.entry.invoiceNumber', { number });
}
