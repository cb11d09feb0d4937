import { addDays } from '@/rules';
import type { Calendar } from '../calendar';
import { makeDice } from '../seeded';
import type { Rows } from '../store';
import { id, inBusiness } from './business';
import { type Engineer, memberId } from './team';

interface Vehicle {
  driver?: Engineer;
  model: string;
  year: number;
  plate: string;
  miles: number;
  status?: 'in_shop' | 'retired';
  /** Days until the policy ends and until the next service. */
  insured: number;
  service: number;
  notes?: string;
}

const VEHICLES = {
  'Van 1': {
    driver: 'tom',
    model: 'Cargo L2',
    year: 2021,
    plate: 'WR71 KIO',
    miles: 61240,
    insured: 140,
    service: 70,
  },
  'Van 2': {
    driver: 'priya',
    model: 'Cargo L2',
    year: 2022,
    plate: 'WR22 OQK',
    miles: 48115,
    insured: 140,
    service: 9,
  },
  'Van 3': {
    driver: 'callum',
    model: 'Cargo L3',
    year: 2020,
    plate: 'WR20 IQO',
    miles: 73902,
    insured: 12,
    service: 120,
  },
  'Van 4': {
    driver: 'ewa',
    model: 'Cityload E',
    year: 2023,
    plate: 'WR73 QOI',
    miles: 19870,
    insured: 201,
    service: 200,
  },
  'Van 5': {
    driver: 'marcus',
    model: 'Cargo L2',
    year: 2021,
    plate: 'WR21 KQI',
    miles: 55380,
    insured: 140,
    service: -6,
  },
  'Spare van': {
    model: 'Cargo L1',
    year: 2016,
    plate: 'WR16 OIQ',
    miles: 112400,
    status: 'in_shop',
    insured: 33,
    service: 1,
    notes: 'Gearbox. Back on Thursday, they say.',
  },
  'Old pick-up': {
    model: 'Hauler',
    year: 2009,
    plate: 'WR09 QIK',
    miles: 158030,
    status: 'retired',
    insured: -90,
    service: -300,
  },
} satisfies Record<string, Vehicle>;

const REPAIRS = ['Front brake pads', 'Two tyres', 'Battery', 'Wiper motor', 'MOT, passed'];

export const mainStore = id('warehouse', 'main');
export const lockUp = id('warehouse', 'lock-up');
export const vanStore = (driver: Engineer) => id('warehouse', driver);

export function makeFleet(calendar: Calendar): Rows {
  const dice = makeDice('fleet');
  const vehicles = Object.entries<Vehicle>(VEHICLES).map(([name, vehicle]) => ({
    ...vehicle,
    name,
    id: id('vehicle', name),
  }));
  const everyDays = (days: number, times: number) =>
    Array.from({ length: times }, (_, place) => (place + 1) * days - dice.between(0, 3));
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
      status: vehicle.status ?? 'active',
      current_mileage: vehicle.miles,
      notes: vehicle.notes,
      assigned_team_member_id: vehicle.driver && memberId(vehicle.driver),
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
        const gallons = dice.between(80, 135) / 10;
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
      const serviced = addDays(calendar.day(vehicle.service), -365);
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
