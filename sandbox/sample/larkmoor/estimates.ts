/*
 * Makes the sample business's estimates, a photo for one of them and the reusable templates, as
 * rows for three tables. The constants are built once at module level from catalogue items that
 * toLine turns into lines; makeEstimates then turns ages in days into dates with the calendar it
 * is given. Ids are computed from names, and the same parts give the same id, which is how an
 * estimate points to its customer, its job and its photo without a lookup. Some line arrays are
 * shared between estimates and templates, so treat them as read-only.
 */
import type { Storage } from '../../storage';
import type { Calendar } from '../calendar';
import { photoOf } from '../pictures';
import type { Line } from '../sales';
import type { Rows } from '../store';
import { BUSINESS, id, inBusiness } from './business';
import { material, product, service } from './catalogue';
import type { KnownCustomer } from './customers';
import { toLine } from './invoices';

/**
 * Holds ages and not dates, so the list can stay constant while makeEstimates works out the dates.
 */
interface Estimate {
  /**
   * The customer's id and the estimate's own id are both derived from this name, so a second
   * estimate for the same customer would get the same id.
   */
  customer: KnownCustomer;
  /**
   * Set by hand and not worked out from the age. An 'expired' entry needs daysAgo above VALID_DAYS
   * to agree with its expiry date, as 70 and 95 do.
   */
  status: 'draft' | 'sent' | 'approved' | 'declined' | 'expired';
  daysAgo: number;
  lines: Line[];
  /**
   * Becomes 0 in the row when it is left out.
   */
  discount?: number;
  /** What the customer has paid in advance. */
  deposit?: number;
  /** Who signed, and how many days ago. */
  signed?: [name: string, daysAgo: number];
  /**
   * Must be built from the same parts as the id of the job it means. It reaches the row unchanged,
   * through the rest of the destructured estimate.
   */
  job_id?: string;
}

const newBoiler = [service('fitBoiler'), material('filter'), material('inhibitor')].map(toLine);
/**
 * Two estimates and a template use this very array and another estimate spreads it, so changing a
 * line in place would show in all of them.
 */
const newCylinder = [product('cylinder'), service('fitCylinder'), material('pipe22', 4)].map(toLine);
/**
 * Lines with the same group name are alternatives to one another: the combi and the system boiler
 * below both carry 'Boiler'.
 */
const choice = (group: string, line: Line): Line => ({ ...line, optionGroup: group });
const extra = (line: Line): Line => ({ ...line, optional: true });
/**
 * Borrows the quantity and the tax fields from the survey's line, then puts its own text and price
 * over it. The order of the spread matters.
 */
const say = (description: string, unitPrice: number): Line => ({
  ...toLine(service('survey')),
  description,
  unitPrice,
});

/**
 * The days in signed must not exceed daysAgo, or the signature would come before the estimate. The
 * pairs 9 and 1, 6 and 3, 17 and 15 keep to that.
 */
const ESTIMATES: Estimate[] = [
  {
    customer: 'Grace Whitcombe',
    status: 'sent',
    daysAgo: 2,
    lines: [
      choice('Boiler', toLine(product('combi'))),
      choice('Boiler', toLine(product('system'))),
      ...newBoiler,
      extra(toLine(product('thermostat'))),
      extra(toLine(product('alarm'))),
    ],
  },
  {
    customer: 'Oak House Dental Practice',
    status: 'approved',
    daysAgo: 9,
    lines: [...newCylinder, say('Work outside opening hours', 240)],
    signed: ['Dr M. Castellane', 1],
    deposit: 500,
  },
  {
    customer: 'Anneke Brandt',
    status: 'approved',
    daysAgo: 6,
    lines: [toLine(product('towelRail')), toLine(service('fitRadiator'))],
    signed: ['Anneke Brandt', 3],
  },
  {
    customer: 'Imogen Sharrow',
    status: 'approved',
    daysAgo: 17,
    lines: newCylinder,
    signed: ['Imogen Sharrow', 15],
    job_id: id('job', 'today', 'callum', '09:15'),
  },
  {
    customer: 'St Bride’s Church Hall',
    status: 'draft',
    daysAgo: 1,
    lines: [toLine(product('radiator', 6)), toLine(service('fitRadiator', 6))],
    discount: 100,
  },
  {
    customer: 'Oliver Stannard',
    status: 'draft',
    daysAgo: 0,
    lines: [toLine(product('combi')), ...newBoiler],
  },
  {
    customer: 'Little Acorns Nursery',
    status: 'sent',
    daysAgo: 5,
    lines: [say('Child-safe mixing valve', 64), toLine(service('labour', 5))],
  },
  {
    customer: 'Walter Ames',
    status: 'sent',
    daysAgo: 12,
    lines: [toLine(service('flush')), toLine(material('cleaner', 2))],
  },
  {
    customer: 'Kershaw & Daughters Builders',
    status: 'sent',
    daysAgo: 4,
    lines: [say('First fix, per plot', 1480), say('Second fix, per plot', 960)].map((line) => ({
      ...line,
      quantity: 4,
    })),
    discount: 250,
  },
  {
    customer: 'Ruth Penhallow',
    status: 'declined',
    daysAgo: 31,
    lines: [toLine(product('combi')), ...newBoiler],
  },
  { customer: 'Edwin Farrow', status: 'declined', daysAgo: 54, lines: newCylinder },
  {
    customer: 'Chloe Tremayne',
    status: 'expired',
    daysAgo: 70,
    lines: [toLine(product('macerator')), toLine(service('labour', 6))],
  },
  { customer: 'Patrick Dunmore', status: 'expired', daysAgo: 95, lines: [toLine(service('flush'))] },
];
/**
 * Counted from the day the estimate was made: one from 2 days ago runs out in 28 days at 23:59,
 * one from 70 days ago ran out 40 days ago.
 */
const VALID_DAYS = 30;

/**
 * The fields are named like the columns, because each template is spread straight into its row.
 * That spread comes after the default discount of 0, so the 10 of the fitted radiator wins.
 */
const TEMPLATES: { name: string; line_items: Line[]; discount?: number }[] = [
  {
    name: 'New combi boiler',
    line_items: [toLine(product('combi')), toLine(product('thermostat')), ...newBoiler],
  },
  { name: 'New cylinder', line_items: newCylinder },
  {
    name: 'Power flush',
    line_items: [service('flush'), material('cleaner', 2), material('inhibitor', 2)].map(toLine),
  },
  {
    name: 'Radiator, fitted',
    line_items: [product('radiator'), service('fitRadiator')].map(toLine),
    discount: 10,
  },
];

/**
 * The odd minutes keep events in order within a day: an estimate is dated 130 minutes beyond its
 * whole days and a signature 90, so one signed on the same day would still be 40 minutes younger.
 */
export function makeEstimates(calendar: Calendar, storage: Storage): Rows {
  // Has to use the same parts as the estimate's row below, otherwise the photo would belong to no
  // estimate.
  const photographed = id('estimate', 'Grace Whitcombe');
  const path = `${BUSINESS}/${photographed}/boiler.png`;
  // The file goes in under the same path that the photo's row records as storage_path.
  storage.put('estimate-photos', path, photoOf('oldBoiler'));
  return {
    estimates: ESTIMATES.map(({ customer, daysAgo, lines, deposit, signed, ...estimate }) => ({
      ...estimate,
      id: id('estimate', customer),
      ...inBusiness,
      customer_id: id('customer', customer),
      line_items: lines,
      discount: estimate.discount ?? 0,
      tax_rate: 0,
      tax_treatment: 'standard',
      deposit_amount: deposit,
      signed_by_name: signed?.[0],
      signed_at: signed && calendar.ago(signed[1] * 24 * 60 + 90),
      created_at: calendar.ago(daysAgo * 24 * 60 + 130),
      expires_at: calendar.at(calendar.day(VALID_DAYS - daysAgo), '23:59'),
    })),
    estimate_photos: [
      {
        id: id('estimate photo', 'boiler'),
        estimate_id: photographed,
        storage_path: path,
        caption: 'The old one',
        created_at: calendar.ago(2 * 24 * 60),
      },
    ],
    estimate_templates: TEMPLATES.map((template) => ({
      id: id('template', template.name),
      ...inBusiness,
      discount: 0,
      tax_rate: 0,
      ...template,
    })),
  };
}
