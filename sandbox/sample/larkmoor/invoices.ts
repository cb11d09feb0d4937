/*
 * Makes the invoices and their payments from the visits. Invoiced visits become sent invoices with
 * a randomly picked way of paying, the last few completed ones become drafts, and two invoices
 * without a job are added. Numbers run on through the three groups in that order, so each group
 * starts where the one before it ended. The module also supplies toLine, which estimates use for
 * their lines as well.
 */
import { addMinutes } from '@/rules';
import type { Calendar } from '../calendar';
import { draftInvoice, type Payment, sentInvoice } from '../sales';
import { makeBag, makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness, STANDARD_TAX } from './business';
import type { CatalogueItem } from './catalogue';
import type { KnownCustomer } from './customers';
import type { Visit } from './visits';
import { WORKS } from './works';

/**
 * With 40 sent invoices and 3 drafts, the sent ones get 2301 to 2340, the drafts 2341 to 2343 and
 * the two others 2344 and 2345.
 */
const FIRST_NUMBER = 2301;
const DRAFTS = 3;
/**
 * In minutes, the unit in which payments and the calendar count.
 */
const DAY = 24 * 60;

/**
 * Takes days and converts them to minutes. The additional fields come last and can replace those
 * before them.
 */
const paid = (amount: number, method: Payment['method'], days: number, more?: Partial<Payment>): Payment => ({
  kind: 'payment',
  amount,
  method,
  after: days * DAY,
  ...more,
});

/** The ways in which customers pay, each with its share of a hundred. */
const HABITS: [share: number, payments: (total: number) => Payment[]][] = [
  [26, (total) => [paid(total, 'card', 0, { reference: 'Card reader' })]],
  [27, (total) => [paid(total, 'bank_transfer', 6)]],
  [15, (total) => [paid(total, 'online', 1)]],
  [5, (total) => [paid(total, 'cash', 0)]],
  [3, (total) => [paid(total, 'cheque', 9, { reference: '000417' })]],
  [
    5,
    (total) => [
      paid(Math.round(total / 2), 'bank_transfer', 4, { notes: 'The rest at the end of the month' }),
    ],
  ],
  [
    4,
    (total) => [
      { kind: 'credit', amount: 15, after: DAY, notes: 'We came an hour late' },
      paid(total - 15, 'bank_transfer', 7),
    ],
  ],
  [
    2,
    (total) => [
      paid(total, 'bank_transfer', 3),
      paid(total, 'card', 5),
      { kind: 'refund', amount: total, method: 'card', after: 6 * DAY, notes: 'Paid twice' },
    ],
  ],
  [
    2,
    (total) => [
      paid(total, 'direct_debit', 3),
      {
        kind: 'reversal',
        amount: total,
        method: 'direct_debit',
        after: 8 * DAY,
        notes: 'Returned by the bank',
      },
    ],
  ],
  [11, () => []],
];
/**
 * The shares above add up to 100, so change them in pairs. What is picked is still the pair of
 * share and function, hence the [1] where it is used. The function gets the invoice's total: 101
 * paid by half gives 51, and 200 with the credit of 15 leaves 185 to transfer.
 */
const BAG = makeBag(HABITS, ([share]) => share);

/**
 * Takes over just these three fields of the item and adds the tax, so nothing else from the
 * catalogue gets into an invoice.
 */
export const toLine = ({ name, quantity, unitPrice }: CatalogueItem) => ({
  description: name,
  quantity,
  unitPrice,
  ...STANDARD_TAX,
});

export function makeInvoices(calendar: Calendar, visits: readonly Visit[]): Rows {
  const dice = makeDice('invoices');
  // Used for sent invoices and drafts alike; place counts through both. Billing is reckoned 5 to
  // 1400 minutes after the slot's end, or after the booking if there is no slot.
  const toInvoice = (visit: Visit, place: number) => ({
    id: id('invoice', visit.id),
    ...inBusiness,
    number: FIRST_NUMBER + place,
    customer_id: visit.customer.id,
    job_id: visit.id,
    line_items: visit.work.items.map(toLine),
    discount: dice.chance(6) ? 10 : 0,
    created_at: calendar.past(addMinutes(visit.slot?.end ?? visit.bookedAt, dice.between(5, 1400))),
  });

  const billed = visits.filter((visit) => visit.stage === 'invoiced');
  // Surveys are told apart by identity, so a visit must carry the very object from WORKS and not a
  // copy.
  const toBill = visits.filter((visit) => visit.stage === 'completed' && visit.work !== WORKS.survey);
  const sent = billed.map((visit, place) =>
    sentInvoice(toInvoice(visit, place), calendar, dice.pick(BAG)[1]),
  );
  // The last three in the order of the visits, or fewer if there aren't as many. Completed visits
  // before them stay without an invoice.
  const drafts = toBill
    .slice(-DRAFTS)
    .map((visit, place) => draftInvoice(toInvoice(visit, billed.length + place)));
  // Counts the drafts there really are and not DRAFTS, so no number is skipped when there are
  // fewer.
  const others = makeOthers(calendar, billed.length + drafts.length);

  return {
    invoices: [...sent.map(({ invoice }) => invoice), ...drafts, ...others],
    invoice_payments: sent.flatMap(({ payments }) => payments),
  };
}

/** Work for a builder, who accounts for the tax himself, and one that went to the wrong house. */
function makeOthers(calendar: Calendar, place: number) {
  // There is no visit here, so the id comes from the customer: a second call for the same one
  // would repeat it. The quantity is 2, which makes 2960 of a price of 1480.
  const other = (number: number, customer: KnownCustomer, description: string, unitPrice: number) => ({
    id: id('invoice', customer),
    ...inBusiness,
    number,
    customer_id: id('customer', customer),
    line_items: [{ description, quantity: 2, unitPrice, ...STANDARD_TAX }],
    created_at: calendar.ago(11 * DAY),
  });
  const builder = other(FIRST_NUMBER + place, 'Kershaw & Daughters Builders', 'First fix, one plot', 1480);
  const mistaken = other(FIRST_NUMBER + place + 1, 'Bernard Quill', 'Radiator, fitted', 263);
  // Neither is paid, so the empty payments are dropped and just the invoice is kept. The status
  // 'void' must come after the spread to replace the one from sentInvoice.
  return [
    sentInvoice({ ...builder, tax_treatment: 'reverse_charge' }, calendar, () => []).invoice,
    { ...sentInvoice(mistaken, calendar, () => []).invoice, status: 'void' as const },
  ];
}
