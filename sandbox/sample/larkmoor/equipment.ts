import { addDays, addMonthsToIsoDate } from '@/rules';
import type { Calendar } from '../calendar';
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import type { Customer, Site } from './customers';
import { isFinished, type Visit } from './visits';
import { WORKS } from './works';

/** Years of warranty stand last. */
const BOILERS = [
  ['Combi boiler', 'Norrick', '30C', 10],
  ['Combi boiler', 'Norrick', '24C', 7],
  ['System boiler', 'Calthorn', 'Classic 18', 5],
  ['Combi boiler', 'Aldermere', 'Ember 28', 5],
  ['Back boiler', 'Aldermere', 'Hearth', 1],
] as const;
const CYLINDER = ['Unvented cylinder', 'Calthorn', 'Store 210', 12] as const;

const PAST_SERVICES = [
  'Annual service, no faults',
  'Annual service, new seal',
  'Service and gas safety record',
];
const AT_THE_BOILER = [WORKS.service, WORKS.gasRecord, WORKS.breakdown, WORKS.pressure];

const REPORTS = [
  {
    customer: 'Nadia Hussain-Cole',
    description: 'It bangs when the heating comes on, louder every day. Is it safe to leave it on at night?',
    reporter_name: 'Nadia Hussain-Cole',
    hoursAgo: 3,
  },
  {
    customer: 'Harriet Vane-Moss',
    description: 'Display is blank.',
    reporter_name: 'Toby, lodger',
    hoursAgo: 30,
  },
  {
    customer: 'Yusuf Demir-Lane',
    description: 'No hot water since this morning.',
    reporter_name: 'Yusuf Demir-Lane',
    hoursAgo: 40,
    job_id: id('job', 'today', 'ewa', '08:00'),
  },
];

const boilerAt = (siteId: string) => id('boiler', siteId);

/** What hangs on the customers' walls, with its history. */
export function makeEquipment(
  calendar: Calendar,
  customers: readonly Customer[],
  visits: readonly Visit[],
): Rows {
  const dice = makeDice('equipment');
  const toPiece = (
    pieceId: string,
    site: Site,
    [name, brand, model, years]: typeof CYLINDER | (typeof BOILERS)[number],
  ) => {
    const installed = calendar.day(-dice.between(90, 365 * (years + 2)));
    return {
      id: pieceId,
      ...inBusiness,
      customer_id: site.customer.id,
      property_id: site.id,
      name,
      brand,
      model,
      serial_number: `${brand.slice(0, 2).toUpperCase()}${dice.between(100_000, 999_999)}`,
      install_date: installed,
      warranty_expires_at: addMonthsToIsoDate(installed, 12 * years),
      service_interval_months: 12,
      created_at: calendar.at(installed, '12:00'),
    };
  };
  const sites = customers.flatMap((customer) => customer.sites);
  const boilers = sites.map((site) => toPiece(boilerAt(site.id), site, dice.pick(BOILERS)));
  const cylinders = sites
    .filter(() => dice.chance(15))
    .map((site) => toPiece(id('cylinder', site.id), site, CYLINDER));

  return {
    customer_equipment: [...boilers, ...cylinders],
    equipment_service_log: boilers.flatMap((boiler) =>
      [1, 2, 3]
        .map((years) => addDays(calendar.today, -365 * years + dice.between(0, 60)))
        .filter((day) => day > boiler.install_date)
        .map((serviced_at) => ({
          equipment_id: boiler.id,
          description: dice.pick(PAST_SERVICES),
          serviced_at,
        })),
    ),
    job_equipment_used: visits.flatMap((visit) =>
      visit.site && isFinished(visit) && AT_THE_BOILER.some((work) => work === visit.work)
        ? {
            id: id('serviced', visit.id),
            job_id: visit.id,
            equipment_id: boilerAt(visit.site.id),
            created_at: calendar.past(visit.slot?.end ?? visit.bookedAt),
          }
        : [],
    ),
    equipment_issue_reports: REPORTS.map(({ customer, hoursAgo, ...report }) => ({
      id: id('report', customer),
      ...inBusiness,
      equipment_id: boilerAt(id('site', customer, 'Home')),
      ...report,
      created_at: calendar.ago(hoursAgo * 60),
    })),
  };
}
