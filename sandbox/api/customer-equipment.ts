/*
 * Keeps the equipment installed at customers, together with the service log of each piece. Adding
 * and changing share one form, which toColumns checks and turns into column values. Later calls
 * find the piece by the id in their path through findEquipment, and log entries are written or
 * deleted only under the piece found that way.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { zonedToday } from '@/rules';
import { insertRow, type NewRow, updateRow } from '../rows';
import { findCustomer } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';

const PIECE = '/equipment/:equipmentId';

export const customerEquipmentRoutes: Route[] = [
  ['POST', '/equipment', 'customers:write', addEquipment],
  ['PATCH', PIECE, 'customers:write', changeEquipment],
  ['DELETE', PIECE, 'customers:write', deleteEquipment],
  ['POST', `${PIECE}/service-log`, 'customers:write', addServiceEntry],
  ['DELETE', `${PIECE}/service-log/:entryId`, 'customers:write', deleteServiceEntry],
];

/**
 * Missing, empty and blank text all become null, so the columns never hold an empty string and
 * later checks need only look for null.
 */
const text = z
  .string()
  .optional()
  .transform((typed) => typed?.trim() || null);

const equipmentForm = z.object({
  name: z.string().trim(),
  brand: text,
  model: text,
  serialNumber: text,
  installDate: text,
  warrantyExpiresAt: text,
  serviceIntervalMonths: z.string().trim(),
  notes: text,
});

/**
 * The output type is the form after its transforms: the optional texts are string or null here, no
 * longer undefined.
 */
type EquipmentForm = z.output<typeof equipmentForm>;

function toColumns(form: EquipmentForm) {
  if (form.name === '') throw badRequest('errors.equipment.nameRequired');
  // The format check also knows the calendar: 2025-02-28 passes, 2025-02-30 and 28.02.2025 do not.
  // Null means no date was given and is left alone.
  for (const day of [form.installDate, form.warrantyExpiresAt]) {
    if (day !== null && !z.iso.date().safeParse(day).success)
      throw badRequest('errors.validation.dateFormat');
  }
  return {
    name: form.name,
    brand: form.brand,
    model: form.model,
    serial_number: form.serialNumber,
    install_date: form.installDate,
    warranty_expires_at: form.warrantyExpiresAt,
    service_interval_months: readInterval(form.serviceIntervalMonths),
    notes: form.notes,
  } satisfies Partial<NewRow<'customer_equipment'>>;
}

const MOST_MONTHS = 120;

/**
 * The interval arrives as typed text. Empty means none; anything but plain digits becomes 0 and so
 * falls under the lower limit. "6" gives 6, "0", "-3" and "1.5" are told the minimum, "120" still
 * passes and "121" is told the maximum.
 */
function readInterval(typed: string): number | null {
  if (typed === '') return null;
  const months = /^\d+$/.test(typed) ? Number(typed) : 0;
  const field = 'mobile.equipmentForm.serviceEvery';
  if (months < 1) throw new Refusal(400, message('errors.validation.atLeast', { field, min: 1 }));
  if (months > MOST_MONTHS) {
    throw new Refusal(400, message('errors.validation.atMost', { field, max: MOST_MONTHS }));
  }
  return months;
}

async function addEquipment(call: MemberCall) {
  // Only adding takes a customerId. Changing reads the form without it, so a piece cannot move to
  // another customer that way. It is a plain string here so that an empty one gets its own message
  // below.
  const { customerId, ...form } = await readBody(call, equipmentForm.extend({ customerId: z.string() }));
  const columns = toColumns(form);
  if (customerId === '') throw badRequest('errors.mobileApi.whichCustomerInstalled');
  // findCustomer runs while the values are put together, so a deleted or unknown customer is
  // refused before anything is inserted.
  const { id } = await insertRow(call.db, 'customer_equipment', {
    ...columns,
    business_id: call.member.businessId,
    customer_id: (await findCustomer(call, customerId)).id,
  });
  return { id };
}

/** The body is the whole form: what it leaves out is cleared. */
async function changeEquipment(call: MemberCall) {
  const columns = toColumns(await readBody(call, equipmentForm));
  await updateRow(call.db, 'customer_equipment', (await findEquipment(call)).id, columns);
}

/** Its service history goes with it. */
async function deleteEquipment(call: MemberCall) {
  await call.db.query(`delete from customer_equipment where id = $1`, [(await findEquipment(call)).id]);
}

const serviceEntry = z.object({ description: z.string().trim() });

async function addServiceEntry(call: MemberCall) {
  const { description } = await readBody(call, serviceEntry);
  if (description === '') throw badRequest('errors.common.enterDescription');
  // The day is taken in the business's time zone: late in the evening there, the date in UTC can
  // already be the next one.
  await insertRow(call.db, 'equipment_service_log', {
    equipment_id: (await findEquipment(call)).id,
    description,
    serviced_at: zonedToday(await zoneOf(call.db, call.member.businessId)),
  });
}

async function deleteServiceEntry(call: MemberCall) {
  // Both ids are in the condition, so an entry that belongs to another piece is not touched even
  // if its id is right.
  await call.db.query(`delete from equipment_service_log where id = $1 and equipment_id = $2`, [
    call.id('entryId'),
    (await findEquipment(call)).id,
  ]);
}

/**
 * Takes the id from the path, so it serves only routes that carry equipmentId.
 */
const findEquipment = (call: MemberCall) => findRow(call, 'customer_equipment', call.id('equipmentId'));
