import { z } from 'zod';
import { message } from '@/i18n';
import { zonedToday } from '@/rules';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, zoneOf } from './job';
import { Refusal } from './refusal';

export const equipmentRoutes: Route[] = [
  ['POST', '/jobs/:jobId/equipment', 'jobs:write', recordEquipment],
  ['DELETE', '/jobs/:jobId/equipment/:rowId', 'jobs:write', removeEquipment],
];

const serviced = z.object({ equipmentId: z.uuid(), notes: z.string().optional() });

/** The visit enters the equipment's history as well, and stays there when it is taken off the job. */
async function recordEquipment(call: MemberCall) {
  const { equipmentId, notes } = await readBody(call, serviced);
  const written = notes?.trim() || null;
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const used = await sql.query(
      `insert into job_equipment_used (job_id, equipment_id, notes)
       select $1, id, $3 from customer_equipment where id = $2 and business_id = $4 returning id`,
      [job.id, equipmentId, written, call.member.businessId],
    );
    if (used.length === 0) throw new Refusal(404, message('errors.jobs.assetGone'));
    await sql.query(
      `insert into equipment_service_log (equipment_id, description, serviced_at) values ($1, $2, $3)`,
      [equipmentId, written ?? job.title, zonedToday(await zoneOf(sql, call.member.businessId))],
    );
    return undefined;
  });
}

async function removeEquipment(call: MemberCall) {
  const job = await findJob(call);
  await call.db.query(`delete from job_equipment_used where id = $1 and job_id = $2`, [
    call.id('rowId'),
    job.id,
  ]);
  return undefined;
}
