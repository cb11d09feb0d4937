import { z } from 'zod';
import { zonedToday } from '@/rules';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, removeFromJob, zoneOf } from './job';
import { findRow } from './own-row';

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
    const { id: equipment_id } = await findRow(call, 'customer_equipment', equipmentId, sql);
    await insertRow(sql, 'job_equipment_used', { job_id: job.id, equipment_id, notes: written });
    await insertRow(sql, 'equipment_service_log', {
      equipment_id,
      description: written ?? job.title,
      serviced_at: zonedToday(await zoneOf(sql, call.member.businessId)),
    });
  });
}

async function removeEquipment(call: MemberCall) {
  await removeFromJob(call, 'job_equipment_used', 'rowId');
}
