/*
 * Builds the maintenance plans, the customers' agreements to them, and one paid invoice with its
 * event for each active agreement. The plans need no dates and are ready on import; the rest waits
 * for makeAgreements and its calendar. There each agreement first gets its next dates, counted in
 * whole steps from its start, and the invoice is then worked out backwards from the next invoice
 * date. Ids are derived from plan keys and customer names, which is how the rows find each other.
 */
import { addMonthsToIsoDate, billingIntervalMonths, planInvoiceLine } from '@/rules';
import type { Calendar } from '../calendar';
import { sentInvoice } from '../sales';
import type { Rows } from '../store';
import { id, inBusiness, STANDARD_TAX } from './business';
import type { KnownCustomer } from './customers';

/**
 * A price covers one billing interval, not a year: 1450 a month comes to 17400 over twelve months,
 * while 26400 is the whole year of the yearly plan. Prices are in cents, as their name in the row
 * says.
 */
const PLANS = {
  care: {
    name: 'Boiler Care',
    description: 'One service a year, and nobody pays for the call-out when it breaks down.',
    price_cents: 1450,
    billing_interval: 'monthly',
    visit_interval_months: 12,
    visit_summary: 'Annual boiler service',
    discount_percent: 10,
    discount_job_limit: 3,
    term_months: 12,
    is_active: true,
  },
  carePlus: {
    name: 'Boiler Care Plus',
    description: 'Boiler Care with radiators, taps and the cylinder.',
    price_cents: 26400,
    billing_interval: 'yearly',
    visit_interval_months: 6,
    visit_summary: 'Boiler service, then a look at everything that carries water',
    discount_percent: 15,
    discount_job_limit: null,
    term_months: 12,
    is_active: true,
  },
  landlord: {
    name: 'Landlord Cover',
    description: 'Gas safety record and boiler service for one let property.',
    price_cents: 4800,
    billing_interval: 'quarterly',
    visit_interval_months: 12,
    visit_summary: 'Gas safety record and boiler service',
    discount_percent: 5,
    discount_job_limit: null,
    term_months: 24,
    is_active: true,
  },
  former: {
    name: 'Winter Check',
    description: 'No longer sold.',
    price_cents: 5900,
    billing_interval: 'yearly',
    visit_interval_months: 12,
    visit_summary: 'A look at the boiler before the cold',
    discount_percent: 0,
    discount_job_limit: null,
    term_months: 12,
    is_active: false,
  },
} as const;
type PlanKey = keyof typeof PLANS;

interface Agreement {
  /**
   * The agreement's id is made from this name alone, so a customer can appear once in the list.
   */
  customer: KnownCustomer;
  plan: PlanKey;
  status: 'pending' | 'active' | 'lapsed' | 'cancelled';
  /**
   * Days since the start. A negative number lies ahead: -12 starts in twelve days, which suits a
   * pending agreement.
   */
  daysAgo: number;
  /**
   * True when left out. It is only stored; the dates below come out the same either way.
   */
  auto_renew?: boolean;
  /**
   * Its day takes the place of the renewal date. The status is not derived from it and has to be
   * set as well.
   */
  cancelled?: { daysAgo: number; reason: string };
}

const AGREEMENTS: Agreement[] = [
  { customer: 'Grace Whitcombe', plan: 'care', status: 'active', daysAgo: 310 },
  { customer: 'Nadia Hussain-Cole', plan: 'carePlus', status: 'active', daysAgo: 210 },
  { customer: 'Harriet Vane-Moss', plan: 'care', status: 'active', daysAgo: 95 },
  { customer: 'Harbour Lane Lettings', plan: 'landlord', status: 'active', daysAgo: 500 },
  { customer: 'Alder & Finch Lettings', plan: 'landlord', status: 'active', daysAgo: 130, auto_renew: false },
  { customer: 'Walter Ames', plan: 'care', status: 'active', daysAgo: 315, auto_renew: false },
  { customer: 'Anneke Brandt', plan: 'carePlus', status: 'pending', daysAgo: -12 },
  { customer: 'Edwin Farrow', plan: 'care', status: 'lapsed', daysAgo: 420, auto_renew: false },
  {
    customer: 'Ruth Penhallow',
    plan: 'care',
    status: 'cancelled',
    daysAgo: 260,
    cancelled: { daysAgo: 31, reason: 'New boiler, still under warranty.' },
  },
];
const FIRST_INVOICE = 2271;

/** Rows that later areas point to. */
export const plans: Rows = {
  maintenance_plans: Object.entries(PLANS).map(([key, plan]) => ({
    id: id('plan', key),
    ...inBusiness,
    ...plan,
  })),
};

export function makeAgreements(calendar: Calendar): Rows {
  /** The first day after today that lies whole steps after the start. */
  const nextAfter = (start: string, months: number) => {
    // Starts at one, so the start itself is never the answer, even when it still lies ahead: a
    // pending agreement gets the end of its first term.
    let steps = 1;
    // ISO dates sort as text, so <= compares days, and a date that falls on today is passed over.
    // Each try counts from the start again, so whatever a short month does to one step is not
    // carried into the next. With a start 500 days ago and steps of 3 months, 15 months are over
    // and the answer is 18. Months must be above zero, or a past start would loop for ever.
    while (addMonthsToIsoDate(start, months * steps) <= calendar.today) steps += 1;
    return addMonthsToIsoDate(start, months * steps);
  };

  const agreements = AGREEMENTS.map(({ customer, plan, status, daysAgo, auto_renew = true, cancelled }) => {
    // Takes out what an agreement does not carry under the plan's own names; what is left in
    // terms, such as price and intervals, is copied into the row. A new field in PLANS therefore
    // lands in the agreements too, unless it is named here.
    const { name, description, discount_job_limit, is_active, ...terms } = PLANS[plan];
    const started = calendar.day(-daysAgo);
    const isActive = status === 'active';
    // Null for lapsed and cancelled ones. A lapsed agreement then falls back to the end of its
    // first term: 420 days ago plus 12 months is a day already gone.
    const nextTerm = isActive || status === 'pending' ? nextAfter(started, terms.term_months) : null;
    return {
      id: id('agreement', customer),
      ...inBusiness,
      customer_id: id('customer', customer),
      plan_id: id('plan', plan),
      plan_name: name,
      ...terms,
      status,
      auto_renew,
      started_on: started,
      renews_on: cancelled
        ? calendar.day(-cancelled.daysAgo)
        : (nextTerm ?? addMonthsToIsoDate(started, terms.term_months)),
      cancellation_reason: cancelled?.reason,
      next_visit_on: isActive ? nextAfter(started, terms.visit_interval_months) : null,
      next_invoice_on: isActive ? nextAfter(started, billingIntervalMonths(terms.billing_interval)) : null,
    };
  });

  /** The running period of each agreement, paid by direct debit. */
  const billed = agreements.flatMap((agreement, place) => {
    // The date is null unless the agreement is active, but the type does not know that, hence the
    // second test. Skipped agreements still use up their place, so an inactive one between active
    // ones would leave a gap in the invoice numbers.
    if (agreement.status !== 'active' || !agreement.next_invoice_on) return [];
    const months = billingIntervalMonths(agreement.billing_interval);
    // One interval before the next invoice is where the running period began. In the example of 18
    // months above, that is 15 months after the start.
    const periodFrom = addMonthsToIsoDate(agreement.next_invoice_on, -months);
    const line = planInvoiceLine({
      planName: agreement.plan_name,
      periodFrom,
      billingInterval: agreement.billing_interval,
      priceCents: agreement.price_cents,
    });
    // Raised at six on the first day of the period and paid in full 4320 minutes, or three days,
    // later. The id hangs on the agreement alone, which leaves room for one invoice each.
    const { invoice, payments } = sentInvoice(
      {
        id: id('invoice', agreement.id),
        ...inBusiness,
        number: FIRST_INVOICE + place,
        customer_id: agreement.customer_id,
        line_items: [{ ...line, ...STANDARD_TAX }],
        created_at: calendar.past(calendar.at(periodFrom, '06:00')),
      },
      calendar,
      (total) => [{ kind: 'payment', amount: total, method: 'direct_debit', after: 3 * 24 * 60 }],
    );
    return { agreement, periodFrom, invoice, payments };
  });

  return {
    customer_maintenance_plans: agreements,
    invoices: billed.map(({ invoice }) => invoice),
    invoice_payments: billed.flatMap(({ payments }) => payments),
    maintenance_plan_events: billed.map(({ agreement, periodFrom, invoice }) => ({
      id: id('event', agreement.id),
      ...inBusiness,
      agreement_id: agreement.id,
      type: 'invoice_raised',
      due_on: periodFrom,
      invoice_id: invoice.id,
      created_at: invoice.created_at ?? calendar.ago(0),
    })),
  };
}
