/*
 * Makes the vehicles, the warehouses and the vehicles' logs, policies and files from one short
 * table. Dates and mileages are worked out from the days and miles in that table, so the logs
 * agree with the vehicle they belong to. Vehicles without a driver get maintenance and insurance
 * rows, but no warehouse, fuel log, mileage log or file. The warehouse ids are exported so that
 * other modules can point to the same stores.
 */
import { addDays } from '@/rules';
import type { NewRow } from '../../rows';
import type { Calendar } from '../calendar';
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import { type Engineer, memberId } from './team';

/** The last two are the days until the policy ends and until the next service. */
type Vehicle = [
  name: string,
  driver: Engineer | null,
  model: string,
  year: number,
  plate: string,
  miles: number,
  insured: number,
  service: number,
];

/**
 * A negative number of days lies in the past: Van 5 was due for its service 6 days ago. The
 * insured days also give the policies: with 140, the current one runs from 225 days ago to 140
 * days ahead, and the one before it ends on the day the current one starts.
 */
const VEHICLES: Vehicle[] = [
  ['Van 1', 'tom', 'Cargo L2', 2021, 'WR71 KIO', 61240, 140, 70],
  ['Van 2', 'priya', 'Cargo L2', 2022, 'WR22 OQK', 48115, 140, 9],
  ['Van 3', 'callum', 'Cargo L3', 2020, 'WR20 IQO', 73902, 12, 120],
  ['Van 4', 'ewa', 'Cityload E', 2023, 'WR73 QOI', 19870, 201, 200],
  ['Van 5', 'marcus', 'Cargo L2', 2021, 'WR21 KQI', 55380, 140, -6],
  ['Spare van', null, 'Cargo L1', 2016, 'WR16 OIQ', 112400, 33, 1],
  ['Old pick-up', null, 'Hauler', 2009, 'WR09 QIK', 158030, -90, -300],
];
/**
 * Keyed by the vehicle's name and spread last into its row, over the status 'active'. A key that
 * matches no name has no effect, so rename in both places.
 */
const OFF_THE_ROAD: Partial<Record<string, Pick<NewRow<'vehicles'>, 'status' | 'notes'>>> = {
  'Spare van': { status: 'in_shop', notes: 'Gearbox. Back on Thursday, they say.' },
  'Old pick-up': { status: 'retired' },
};

const REPAIRS = ['Front brake pads', 'Two tyres', 'Battery', 'Wiper motor', 'MOT, passed'];

export const mainStore = id('warehouse', 'main');
/**
 * Parent of the warehouse in marcus's van; the other vans have none. Its row comes before those of
 * the vans, so the parent is listed first.
 */
export const lockUp = id('warehouse', 'lock-up');
/**
 * One store for each driver and not for each van: its id stays the same when the driver changes
 * vehicles.
 */
export const vanStore = (driver: Engineer) => id('warehouse', driver);

export function makeFleet(calendar: Calendar): Rows {
  // The tables below share this dice, so an additional draw in one can change the numbers in those
  // after it.
  const dice = makeDice('fleet');
  // Gives the columns of the table names and adds the id to which all the other rows refer.
  const vehicles = VEHICLES.map(([name, driver, model, year, plate, miles, insured, service]) => ({
    id: id('vehicle', name),
    ...{ name, driver, model, year, plate, miles, insured, service },
  }));
  // Days ago, the most recent first, each moved up to 3 days towards today. With 8 and 10 the
  // first lies 5 to 8 days back and the last 77 to 80. As long as the step is larger than 3, no
  // two fall on the same day and none reaches today.
  const everyDays = (days: number, times: number) =>
    Array.from({ length: times }, (_, place) => (place + 1) * days - dice.between(0, 3));
  // The vehicles that are driven, and so use fuel and gather miles.
  const moving = vehicles.filter((vehicle) => vehicle.driver);

  return {
    vehicles: vehicles.map((vehicle) => ({
      id: vehicle.id,
      ...inBusiness,
      name: vehicle.name,
      make: 'Marden',
      model: vehicle.model,
      year: vehicle.year,
      license_plate: vehicle.plate,
      vin: `MRD${vehicle.plate.replace(' ', '')}00${vehicle.miles}`,
      color: 'White',
      status: 'active',
      current_mileage: vehicle.miles,
      assigned_team_member_id: vehicle.driver && memberId(vehicle.driver),
      ...OFF_THE_ROAD[vehicle.name],
    })),
    warehouses: [
      { id: mainStore, ...inBusiness, name: 'Main store', is_default: true },
      { id: lockUp, ...inBusiness, name: 'Lock-up, Hanham', is_default: false },
      ...moving.flatMap(({ driver, name, id: vehicleId }) =>
        driver
          ? {
              id: vanStore(driver),
              ...inBusiness,
              name,
              is_default: false,
              vehicle_id: vehicleId,
              parent_warehouse_id: driver === 'marcus' ? lockUp : null,
            }
          : [],
      ),
    ],
    vehicle_fuel_logs: moving.flatMap((vehicle) =>
      everyDays(8, 10).map((daysAgo) => {
        // Tenths of a gallon, from 8 to 13.5. The price is 655 cents a gallon, so 10 gallons cost
        // 6550, and rounding keeps the cents whole.
        const gallons = dice.between(80, 135) / 10;
        // The odometer is counted back from today's mileage at 38 miles a day: Van 1 with 61240
        // stood at 60936 eight days ago. The mileage log must use the same rate, or the two logs
        // would contradict each other.
        return {
          vehicle_id: vehicle.id,
          filled_at: calendar.day(-daysAgo),
          gallons,
          cost_cents: Math.round(gallons * 655),
          odometer_reading: vehicle.miles - daysAgo * 38,
        };
      }),
    ),
    vehicle_mileage_logs: moving.flatMap((vehicle) =>
      everyDays(7, 12).map((daysAgo) => ({
        vehicle_id: vehicle.id,
        logged_at: calendar.day(-daysAgo),
        odometer_reading: vehicle.miles - daysAgo * 38,
      })),
    ),
    vehicle_maintenance_logs: vehicles.flatMap((vehicle) => {
      // The last service was 365 days before the next is due: due in 70 days means done 295 days
      // ago. The days until the service must stay below 365, or it would lie in the future.
      const serviced = addDays(calendar.day(vehicle.service), -365);
      // The repair is dated 20 to 200 days before the service, so it is in the past whenever the
      // service is. The next service's mileage uses the 38 miles a day again: for Van 1, 61240 +
      // 70 * 38 = 63900.
      return [
        {
          vehicle_id: vehicle.id,
          description: 'Full service',
          performed_at: serviced,
          cost: dice.between(210, 380),
          next_service_due_date: calendar.day(vehicle.service),
          next_service_due_mileage: vehicle.miles + vehicle.service * 38,
        },
        {
          vehicle_id: vehicle.id,
          description: dice.pick(REPAIRS),
          performed_at: addDays(serviced, -dice.between(20, 200)),
          cost: dice.between(45, 260),
          next_service_due_date: null,
          next_service_due_mileage: null,
        },
      ];
    }),
    vehicle_insurance_policies: vehicles.flatMap((vehicle) =>
      [0, 365].map((daysEarlier) => ({
        vehicle_id: vehicle.id,
        provider: 'Westerly Fleet Insurance',
        policy_number: `WFI-${vehicle.miles}-${daysEarlier ? 1 : 2}`,
        coverage_starts_at: calendar.day(vehicle.insured - daysEarlier - 365),
        coverage_ends_at: calendar.day(vehicle.insured - daysEarlier),
        premium_cents: dice.between(620, 910) * 100,
      })),
    ),
    vehicle_files: moving.map((vehicle) => ({
      vehicle_id: vehicle.id,
      kind: 'document',
      name: 'Insurance certificate.pdf',
      storage_path: `${inBusiness.business_id}/${vehicle.id}/insurance.pdf`,
      created_at: calendar.ago(60 * 24 * 200),
    })),
  };
}
