/*
 * Records and deletes the fuel, mileage, maintenance and insurance entries of one vehicle. A
 * handler parses the body with a zod schema, looks the vehicle up through findVehicle and works
 * under the id of the row found. Fuel and mileage entries go on to moveOn, which can raise the
 * vehicle's current mileage. Deleting is one function, with the table bound to it by the route.
 */
import { z } from 'zod';
import { toCents } from '@/rules';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest } from './refusal';
import { findVehicle } from './vehicles';

/**
 * A key is the last part of the URL, its value the table deleteEntry writes into its SQL, so
 * values must stay constants. The map has to stand above the routes, which read it while the
 * module loads.
 */
const TABLES = {
  fuel: 'vehicle_fuel_logs',
  mileage: 'vehicle_mileage_logs',
  maintenance: 'vehicle_maintenance_logs',
  insurance: 'vehicle_insurance_policies',
} as const;

const LOGS = '/vehicles/:vehicleId/logs';

/**
 * A new kind in TABLES gets its DELETE route from the map below, but its POST needs a line and a
 * handler of its own, as the fields differ.
 */
export const vehicleLogRoutes: Route[] = [
  ['POST', `${LOGS}/fuel`, 'fleet:write', logFuel],
  ['POST', `${LOGS}/mileage`, 'fleet:write', logMileage],
  ['POST', `${LOGS}/maintenance`, 'fleet:write', logMaintenance],
  ['POST', `${LOGS}/insurance`, 'fleet:write', addPolicy],
  ...Object.entries(TABLES).map(
    ([kind, table]): Route => [
      'DELETE',
      `${LOGS}/${kind}`,
      'fleet:write',
      (call: MemberCall) => deleteEntry(call, table),
    ],
  ),
];

const day = z.iso.date();

/** Numbers come as they were typed. */
const typedNumber = z
  .string()
  .transform((typed) => typed.trim().replace(',', '.'))
  .refine((typed) => /^(\d+\.?\d*|\.\d+)?$/.test(typed))
  .transform((typed) => (typed === '' ? null : Number(typed)));

const fuel = z.object({
  filledAt: day,
  gallons: typedNumber,
  cost: typedNumber,
  odometerReading: typedNumber,
});

async function logFuel(call: MemberCall) {
  const { filledAt, gallons, cost, odometerReading } = await readBody(call, fuel);
  const { id } = await findVehicle(call);
  // A blank cost stays null, meaning not given, and does not become 0 cents; "12,50" reaches
  // toCents as 12.5.
  await insertRow(call.db, 'vehicle_fuel_logs', {
    vehicle_id: id,
    filled_at: filledAt,
    gallons,
    cost_cents: cost === null ? null : toCents(cost),
    odometer_reading: odometerReading,
  });
  await moveOn(call, id, odometerReading);
}

async function logMileage(call: MemberCall) {
  const { loggedAt, odometerReading } = await readBody(
    call,
    z.object({ loggedAt: day, odometerReading: typedNumber }),
  );
  // typedNumber lets a blank field through as null, so the required reading is checked here,
  // before anything is written.
  if (odometerReading === null) throw badRequest('errors.vehicles.odometerRequired');
  const { id } = await findVehicle(call);
  await insertRow(call.db, 'vehicle_mileage_logs', {
    vehicle_id: id,
    logged_at: loggedAt,
    odometer_reading: odometerReading,
  });
  await moveOn(call, id, odometerReading);
}

/** The highest reading so far is the vehicle's mileage. */
async function moveOn({ db }: MemberCall, vehicleId: string, reading: number | null) {
  // An older reading entered late changes nothing: 51800 against 52000 leaves 52000. Postgres's
  // greatest skips nulls, so a fuel entry without a reading keeps the mileage, and a first reading
  // fills an empty one.
  await db.query(`update vehicles set current_mileage = greatest(current_mileage, $2) where id = $1`, [
    vehicleId,
    reading,
  ]);
}

const maintenance = z.object({
  description: z.string().trim(),
  cost: typedNumber,
  performedAt: day,
  nextServiceDueDate: z.union([day, z.literal('')]),
});

async function logMaintenance(call: MemberCall) {
  const { description, cost, performedAt, nextServiceDueDate } = await readBody(call, maintenance);
  // The schema has trimmed the text, so spaces alone count as empty too.
  if (description === '') throw badRequest('errors.common.enterDescription');
  await insertRow(call.db, 'vehicle_maintenance_logs', {
    vehicle_id: (await findVehicle(call)).id,
    description,
    cost,
    performed_at: performedAt,
    next_service_due_date: nextServiceDueDate || null,
  });
}

const policy = z.object({
  provider: z.string().trim(),
  policyNumber: z.string().trim(),
  coverageEndsAt: z.union([day, z.literal('')]),
});

async function addPolicy(call: MemberCall) {
  const { provider, policyNumber, coverageEndsAt } = await readBody(call, policy);
  // The schema lets a blank end date pass so that it is refused here with the form's own message.
  // The policy number may stay blank and is stored as null.
  if (provider === '' || coverageEndsAt === '') throw badRequest('errors.vehicles.insuranceFields');
  await insertRow(call.db, 'vehicle_insurance_policies', {
    vehicle_id: (await findVehicle(call)).id,
    provider,
    policy_number: policyNumber || null,
    coverage_ends_at: coverageEndsAt,
  });
}

async function deleteEntry(call: MemberCall, table: string) {
  const { logId } = await readBody(call, z.object({ logId: z.uuid() }));
  // Both ids must match, so an entry of another vehicle stays; no match deletes nothing and raises
  // no error.
  await call.db.query(`delete from ${table} where id = $1 and vehicle_id = $2`, [
    logId,
    (await findVehicle(call)).id,
  ]);
}
