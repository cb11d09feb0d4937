/*
 * Adds, changes and deletes a business's vehicles and the files attached to them. A vehicle is
 * paired with a warehouses row that points back at it through vehicle_id, and the handlers write
 * both inside one transaction. Form checks come before that transaction opens; stored files are
 * removed after it has ended. Other handlers reach the vehicle named in the path through
 * findVehicle.
 */
import { z } from 'zod';
import type { Sql } from '../database';
import { insertRow, type NewRow, updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest } from './refusal';
import { closeLocation, defaultLocation } from './stock';
import { keepFile, upload } from './uploads';

const VEHICLE = '/vehicles/:vehicleId';

export const vehicleRoutes: Route[] = [
  ['POST', '/vehicles', 'fleet:write', addVehicle],
  ['PATCH', VEHICLE, 'fleet:write', changeVehicle],
  ['DELETE', VEHICLE, 'fleet:write', deleteVehicle],
  ['POST', `${VEHICLE}/files`, 'fleet:write', addFile],
  ['DELETE', `${VEHICLE}/files`, 'fleet:write', deleteFile],
];

/**
 * Turns blank into null and trims the rest: "  " gives null, " Ford " gives "Ford".
 */
const text = z
  .string()
  .nullable()
  .transform((typed) => typed?.trim() || null);

/**
 * No field is optional, so a PATCH carries the whole form as a POST does; a field sent as null is
 * cleared, not left as it was.
 */
const vehicleForm = z.object({
  name: z.string().trim(),
  make: text,
  model: text,
  year: text,
  licensePlate: text,
  vin: text,
  color: text,
  notes: text,
  status: z.enum(['active', 'in_shop', 'retired']),
  assignedTeamMemberId: z.uuid().nullable(),
});

async function readVehicle(call: MemberCall) {
  const form = await readBody(call, vehicleForm);
  if (form.name === '') throw badRequest('errors.vehicles.nameRequired');
  // The year travels as text until this check: "2019" becomes the number 2019 below, "19" is
  // refused, and a blank one is already null and passes.
  if (form.year !== null && !/^\d{4}$/.test(form.year)) throw badRequest('errors.validation.checkTheForm');
  // Just the lookup matters here, its row is dropped. A vehicle with no assignee skips it.
  if (form.assignedTeamMemberId) await findRow(call, 'team_members', form.assignedTeamMemberId);
  return {
    name: form.name,
    make: form.make,
    model: form.model,
    year: form.year === null ? null : Number(form.year),
    license_plate: form.licensePlate,
    vin: form.vin,
    color: form.color,
    notes: form.notes,
    status: form.status,
    assigned_team_member_id: form.assignedTeamMemberId,
  } satisfies Partial<NewRow<'vehicles'>>;
}

/** Every vehicle has a stock location of its own, named after it. */
async function addVehicle(call: MemberCall) {
  const columns = await readVehicle(call);
  return call.db.transaction(async (sql) => {
    const inBusiness = { business_id: call.member.businessId };
    const vehicle = await insertRow(sql, 'vehicles', { ...inBusiness, ...columns });
    // Comes second because it needs the id of the vehicle just inserted.
    await insertRow(sql, 'warehouses', { ...inBusiness, name: vehicle.name, vehicle_id: vehicle.id });
  });
}

async function changeVehicle(call: MemberCall) {
  const columns = await readVehicle(call);
  return call.db.transaction(async (sql) => {
    // Passing sql makes the lookup part of the transaction. The row is read before the update, so
    // it still holds the old name for the comparison below.
    const vehicle = await findVehicle(call, sql);
    await updateRow(sql, 'vehicles', vehicle.id, columns);
    // With the name unchanged the location is left alone, so a name given to it separately
    // survives other edits of the vehicle.
    if (columns.name !== vehicle.name) {
      await sql.query(`update warehouses set name = $2 where vehicle_id = $1`, [vehicle.id, columns.name]);
    }
  });
}

/** What lies on it goes back to its base, or to the default location; everything else goes with it. */
async function deleteVehicle(call: MemberCall) {
  const paths = await call.db.transaction(async (sql) => {
    const { id } = await findVehicle(call, sql);
    const locations = await sql.query<{ id: string; parent_warehouse_id: string | null }>(
      `select id, parent_warehouse_id from warehouses where vehicle_id = $1`,
      [id],
    );
    for (const van of locations) {
      // A van without a base has a null parent, and the default location is looked up just for
      // that case.
      const base = van.parent_warehouse_id ?? (await defaultLocation(sql, call.member.businessId));
      await closeLocation(sql, van.id, base);
    }
    // The paths must be in hand before the vehicle is deleted, since its file rows go with it.
    const files = await sql.query<{ storage_path: string }>(
      `select storage_path from vehicle_files where vehicle_id = $1`,
      [id],
    );
    await sql.query(`delete from vehicles where id = $1`, [id]);
    return files.map((file) => file.storage_path);
  });
  // Waits for the transaction to finish: if that throws, the rows remain and so do the files they
  // point to.
  for (const path of paths) call.storage.remove('vehicle-files', path);
}

const newFile = z.object({ file: upload, kind: z.literal('document'), caption: z.string().optional() });

async function addFile(call: MemberCall) {
  const { file, kind, caption } = await readBody(call, newFile);
  if (!file) throw badRequest('errors.common.chooseFile');
  const vehicle = await findVehicle(call);
  // keepFile runs while the row is being put together, so the file is stored first and the row
  // records the path it returned.
  await insertRow(call.db, 'vehicle_files', {
    vehicle_id: vehicle.id,
    kind,
    name: file.name,
    caption: caption?.trim() || null,
    storage_path: await keepFile(call, 'vehicle-files', vehicle, file),
  });
}

async function deleteFile(call: MemberCall) {
  const { fileId } = await readBody(call, z.object({ fileId: z.uuid() }));
  const vehicle = await findVehicle(call);
  // Deleting and learning the path are one statement. An id that is unknown or belongs to another
  // vehicle returns no row, and then no stored file is touched.
  const [gone] = await call.db.query<{ storage_path: string }>(
    `delete from vehicle_files where id = $1 and vehicle_id = $2 returning storage_path`,
    [fileId, vehicle.id],
  );
  if (gone) call.storage.remove('vehicle-files', gone.storage_path);
}

/** The vehicle of the path. */
export const findVehicle = (call: MemberCall, sql?: Sql) =>
  findRow(call, 'vehicles', call.id('vehicleId'), sql);
