/*
 * Keeps customers and their addresses, and offers findCustomer and findPlace to other modules.
 * Customer forms are read and checked by readCustomer, address forms by writeProperty, for adding
 * and changing alike. Paths with a customerId go through findCustomer, which refuses deleted
 * customers, and an address is found only under the customer of its path. Steps that belong
 * together share a transaction, whose sql is handed from one helper to the next.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { insertRow, type Row, updateRow } from '../rows';
import { makeDice } from '../sample/seeded';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';

export const customerRoutes: Route[] = [
  ['POST', '/customers', 'customers:write', addCustomer],
  ['PATCH', '/customers/:customerId', 'customers:write', changeCustomer],
  ['DELETE', '/customers/:customerId', 'customers:write', deleteCustomer],
  ['POST', '/customers/:customerId/properties', 'customers:write', addProperty],
  ['PATCH', '/customers/:customerId/properties/:propertyId', 'customers:write', changeProperty],
  ['DELETE', '/customers/:customerId/properties/:propertyId', 'customers:write', deleteProperty],
];

/**
 * Left out and blank both become null, which is how a whole form clears a field.
 */
const optionalText = z
  .string()
  .optional()
  .transform((text) => text?.trim() || null);

const customerForm = z.object({
  fullName: z.string().trim(),
  phone: optionalText,
  email: optionalText,
  notes: optionalText,
  tags: z.array(z.string()),
});

async function readCustomer(call: MemberCall) {
  const { fullName, ...fields } = await readBody(call, customerForm);
  if (fullName === '') throw badRequest('errors.common.nameRequired');
  // An email is optional, so only one that was given has to look like an address.
  if (fields.email !== null && !z.email().safeParse(fields.email).success) {
    throw badRequest('errors.validation.email');
  }
  return { full_name: fullName, ...fields };
}

async function addCustomer(call: MemberCall) {
  const customer = await readCustomer(call);
  const { id } = await insertRow(call.db, 'customers', { business_id: call.member.businessId, ...customer });
  return { id };
}

/** The body is the whole form: what it leaves out is cleared. */
async function changeCustomer(call: MemberCall) {
  // The form is checked before the customer is looked up, so a bad form is refused first and
  // nothing is written in either case.
  const customer = await readCustomer(call);
  await updateRow(call.db, 'customers', (await findCustomer(call)).id, customer);
}

/** Jobs, invoices and messages stay for the records, and with them the customer's name. */
function deleteCustomer(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    // Passing undefined makes the id fall back to the one in the path while still handing over the
    // transaction's sql.
    const { id } = await findCustomer(call, undefined, sql);
    await sql.query(`delete from estimates where customer_id = $1`, [id]);
    await sql.query(`delete from properties where customer_id = $1`, [id]);
    // The row stays and is only marked. From then on findCustomer answers 404 for it, so a second
    // delete is refused as well.
    await sql.query(`update customers set deleted_at = now() where id = $1`, [id]);
  });
}

/**
 * The second line is either left out or has text, never blank. Blank and missing would otherwise
 * count as different addresses when writeProperty compares them.
 */
const propertyForm = z.object({
  label: optionalText,
  notes: optionalText,
  isPrimary: z.boolean(),
  line1: z.string().trim().min(1),
  line2: z.string().trim().min(1).optional(),
  city: z.string().trim(),
  region: z.string().trim(),
  postalCode: z.string().trim(),
  country: z.string().regex(/^[A-Z]{2}$/),
});

type Site = Row<'properties'>;

function addProperty(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const { id: customer_id } = await findCustomer(call, undefined, sql);
    // The address starts as a row with nothing but its customer, so that adding and changing share
    // writeProperty. The body is read only after this insert; if it is refused, the transaction
    // takes the bare row back.
    return writeProperty(call, sql, await insertRow(sql, 'properties', { customer_id }));
  });
}

function changeProperty(call: MemberCall) {
  return call.db.transaction(async (sql) => writeProperty(call, sql, await findProperty(call, sql)));
}

/** A customer has one main address: the last that was made it. */
async function writeProperty(call: MemberCall, sql: Sql, site: Site) {
  const { label, notes, isPrimary, ...address } = await readBody(call, propertyForm);
  // Worked out on every save, but the update uses it only if the stored address without lat and
  // lng differs from the one sent. Changing just the label therefore keeps the old coordinates. If
  // no place is found, a changed address is stored without any.
  const place = await findPlace(sql, call.member.businessId, address);
  // A place on the map stays true only as long as the address does.
  await sql.query(
    `update properties set label = $2, notes = $3, is_primary = $4,
       address = case when address - array['lat', 'lng'] = $5::jsonb then address else $5::jsonb || $6::jsonb end
     where id = $1`,
    [site.id, label, notes, isPrimary, JSON.stringify(address), JSON.stringify(place)],
  );
  // Runs after the update in the same transaction, so the others lose the mark only together with
  // this one gaining it. Saving with isPrimary false leaves the other addresses as they are.
  if (isPrimary) {
    await sql.query(`update properties set is_primary = false where customer_id = $1 and id <> $2`, [
      site.customer_id,
      site.id,
    ]);
  }
  return { id: site.id };
}

/** Stands in for looking the address up on a map: a spot among the business's customers. */
export async function findPlace(sql: Sql, businessId: string, address: object) {
  // The average skips addresses without coordinates. If none has any, both values are null and the
  // result is an empty object, which adds nothing to the address.
  const [middle] = await sql.query<{ lat: number | null; lng: number | null }>(
    `select avg((address->>'lat')::numeric) as lat, avg((address->>'lng')::numeric) as lng
     from properties join customers on customers.id = customer_id where business_id = $1`,
    [businessId],
  );
  if (!middle?.lat || !middle.lng) return {};
  const dice = makeDice(JSON.stringify(address));
  // The dice give a step from -2000 to 2000, which is at most 0.02 degrees either way. A step of
  // 1500 moves 51.5 by 0.015 to 51.515; five decimals are kept.
  const near = (degrees: number) => Number((degrees + dice.between(-2000, 2000) / 100_000).toFixed(5));
  return { lat: near(middle.lat), lng: near(middle.lng) };
}

async function deleteProperty(call: MemberCall) {
  const site = await findProperty(call, call.db);
  await call.db.query(`delete from properties where id = $1`, [site.id]);
}

/** The customer with this id, or of the path; a deleted one counts as gone. */
export async function findCustomer(call: MemberCall, id = call.id('customerId'), sql?: Sql) {
  const customer = await findRow(call, 'customers', id, sql);
  if (customer.deleted_at) throw new Refusal(404, message('errors.mobileApi.customerGone'));
  return customer;
}

async function findProperty(call: MemberCall, sql: Sql): Promise<Site> {
  const customer = await findCustomer(call, undefined, sql);
  // The customer is part of the condition, so an address of somebody else is answered like one
  // that does not exist.
  const [site] = await sql.query<Site>(`select * from properties where id = $1 and customer_id = $2`, [
    call.id('propertyId'),
    customer.id,
  ]);
  if (!site) throw new Refusal(404, message('errors.customers.addressGone'));
  return site;
}
