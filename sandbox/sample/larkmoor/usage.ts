/*
 * Derives from the visits what jobs used up and cost: services, materials, products, extras,
 * expenses, subcontractors and staged payments. Most of it comes from finished visits, whose work
 * lists its items; subcontractors' jobs and payment stages come from boiler installations with a
 * date, whatever their stage. Extras and expenses are drawn from one dice in turn, so the order of
 * those two lists matters.
 */
import type { Calendar } from '../calendar';
import { makeDice } from '../seeded';
import type { Rows, UserIds } from '../store';
import { id, inBusiness } from './business';
import { emailOf } from './team';
import { isFinished, type Visit } from './visits';
import { WORKS } from './works';

/**
 * insuredDays counts from today: 16 runs out soon, -11 has run out and null means no date. The key
 * 'spark' is named again below for the boiler jobs and must stay.
 */
const SUBCONTRACTORS = [
  {
    key: 'spark',
    name: 'Aaron Pell',
    company_name: 'Pell Electrical',
    trade: 'Electrician',
    insuredDays: 190,
  },
  { key: 'tiles', name: 'Bianca Rowe', company_name: 'Rowe Tiling', trade: 'Tiler', insuredDays: 16 },
  { key: 'plaster', name: 'Conor Madigan', company_name: null, trade: 'Plasterer', insuredDays: -11 },
  { key: 'roof', name: 'Dilys Penry', company_name: 'Penry Roofing', trade: 'Roofer', insuredDays: null },
];

const EXPENSES = ['Parking', 'Skip hire', 'Tool hire: pipe freezer', 'Lunch for two, late finish'];
const AD_HOC = ['Waste taken to the tip', 'Sealant and clips', 'Fuse, 13 amps'];

/** What jobs have used up and cost. */
export function makeUsage(calendar: Calendar, visits: readonly Visit[], users: UserIds): Rows {
  // Thrown first for the extras, then for the expenses, and within each list for the choice of
  // jobs before their details. Swapping the lists would change both.
  const dice = makeDice('usage');
  const finished = visits.filter(isFinished);
  // The spread brings the catalogue's own id, so the row needs a separate one, made from job and
  // item. A work must therefore not list the same item twice.
  const used = finished.flatMap((visit) =>
    visit.work.items.map((item) => ({ ...item, job_id: visit.id, rowId: id('used', visit.id, item.id) })),
  );
  const ofType = (type: string) => used.filter((item) => item.type === type);
  // Compared as the same object, not by title. Asking for a slot keeps out the undated boiler
  // quote among the waiting jobs.
  const installations = visits.filter(({ work, slot }) => work === WORKS.newBoiler && slot);

  // An expense falls to the first of the crew, or to Helen if there is none. Day rates rise by 20
  // with each place, from 240, and every second subcontractor has no hourly rate. The two payments
  // are fixed: 780 and 1820 make 2600, which is split 30 to 70. The filter has already made sure
  // of a slot there, but the type doesn't know it, hence the fallback to bookedAt.
  return {
    job_services_used: ofType('service').map((item) => ({
      id: item.rowId,
      job_id: item.job_id,
      service_id: item.id,
      quantity: item.quantity,
      unit_price_at_use: item.unitPrice,
    })),
    job_materials_used: ofType('material').map((item) => ({
      id: item.rowId,
      job_id: item.job_id,
      material_id: item.id,
      quantity: item.quantity,
      unit_cost_at_use: item.unitCost,
    })),
    job_products_used: ofType('product').map((item) => ({
      id: item.rowId,
      job_id: item.job_id,
      product_id: item.id,
      quantity: item.quantity,
      unit_cost_at_use: item.unitCost,
      unit_price_at_use: item.unitPrice,
    })),
    job_adhoc_items: finished
      .filter(() => dice.chance(12))
      .map((visit) => ({
        id: id('ad hoc', visit.id),
        ...inBusiness,
        job_id: visit.id,
        description: dice.pick(AD_HOC),
        quantity: 1,
        unit_price: dice.between(4, 30),
      })),
    job_expenses: finished
      .filter(() => dice.chance(10))
      .map(({ id: jobId, crew: [payer = 'helen'], slot, bookedAt }) => ({
        id: id('expense', jobId),
        ...inBusiness,
        job_id: jobId,
        description: dice.pick(EXPENSES),
        amount: dice.between(30, 900) / 10,
        incurred_by: users[emailOf(payer)],
        created_at: calendar.past(slot?.end ?? bookedAt),
      })),
    subcontractors: SUBCONTRACTORS.map(({ key, insuredDays, ...person }, place) => ({
      id: id('subcontractor', key),
      ...inBusiness,
      ...person,
      phone: `+44 7700 900${600 + place}`,
      email: `${key}@trades.example`,
      insurance_expires_on: insuredDays === null ? null : calendar.day(insuredDays),
      day_rate: 240 + 20 * place,
      hourly_rate: place % 2 ? null : 38,
      is_active: true,
    })),
    job_subcontractors: installations.map((visit) => ({
      id: id('subcontractor', visit.id),
      job_id: visit.id,
      subcontractor_id: id('subcontractor', 'spark'),
      agreed_cost: 120,
      notes: 'Fused spur for the boiler.',
      created_at: visit.bookedAt,
    })),
    job_payment_milestones: installations.flatMap(({ id: jobId, slot, bookedAt }) =>
      [
        { name: 'Deposit', amount: 780, percent: 30, due_at: bookedAt.slice(0, 10) },
        {
          name: 'When it runs',
          amount: 1820,
          percent: 70,
          due_at: (slot?.end ?? bookedAt).slice(0, 10),
        },
      ].map((milestone, sequence) => ({
        id: id('milestone', jobId, sequence),
        job_id: jobId,
        ...milestone,
        sequence,
      })),
    ),
  };
}
