import { z } from 'zod';
import { type MessageKey, message } from '@/i18n';
import { fromDateTimeLocalValue } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, zoneOf } from './job';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';

export const timeRoutes: Route[] = [
  ['POST', '/jobs/:jobId/time', 'jobs:write', addTime],
  ['POST', '/jobs/:jobId/bill-time', 'jobs:write', billTime],
];

/** How long an entry was, as the app counts it wherever it shows one; null while it runs. */
export const WHOLE_MINUTES = `case when clock_out is not null
  then greatest(0, floor(extract(epoch from clock_out - clock_in) / 60 + 0.5)) end`;

const entry = z.object({
  teamMemberId: z.uuid().optional(),
  clockInLocal: z.string(),
  clockOutLocal: z.string().optional(),
  entryType: z.enum(['work', 'break', 'travel']),
});

async function addTime(call: MemberCall) {
  const { teamMemberId, clockInLocal, clockOutLocal, entryType } = await readBody(call, entry);
  const { id: ownId, businessId, permissions } = call.member;
  const memberId = teamMemberId ?? ownId;
  if (memberId !== ownId && !roleHasPermission(permissions, 'team:manage')) {
    throw new Refusal(403, message('errors.team.onlyOwnTimeEntries'));
  }
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const added = await writeTime(
      sql,
      { businessId, memberId, jobId: job.id, clockInLocal, clockOutLocal, entryType },
      'errors.common.endAfterStart',
    );
    if (!added) throw badRequest('errors.jobs.noMemberToLogTimeFor');
  });
}

interface NewTime {
  businessId: string;
  memberId: string;
  jobId: string | null;
  /** On the business's clocks. */
  clockInLocal: string;
  /** Absent while the time runs on. */
  clockOutLocal?: string;
  entryType: 'work' | 'break' | 'travel';
}

/** Writes down hours by hand; false when the business has no such member. */
export async function writeTime(sql: Sql, time: NewTime, endsTooEarly: MessageKey): Promise<boolean> {
  const { businessId, memberId, jobId, clockInLocal, clockOutLocal, entryType } = time;
  const zone = await zoneOf(sql, businessId);
  const start = fromDateTimeLocalValue(clockInLocal, zone);
  const end = clockOutLocal ? fromDateTimeLocalValue(clockOutLocal, zone) : null;
  if (!start) throw badRequest('errors.common.invalidStartTime');
  if (clockOutLocal && (!end || end <= start)) throw badRequest(endsTooEarly);

  if (!end) {
    // Whoever begins something has ended what they were at, unless they began that only later.
    const running = await sql.query<{ is_later: boolean }>(
      `update time_entries set clock_out = greatest(clock_in, $2)
       where team_member_id = $1 and business_id = $3 and clock_out is null returning clock_in > $2 as is_later`,
      [memberId, start, businessId],
    );
    if (running.some((open) => open.is_later)) throw badRequest(endsTooEarly);
  }
  const added = await sql.query(
    `insert into time_entries (business_id, team_member_id, job_id, entry_type, clock_in, clock_out)
     select business_id, id, $3, $4, $5, $6 from team_members where id = $1 and business_id = $2 returning id`,
    [memberId, businessId, jobId, entryType, start, end],
  );
  return added.length > 0;
}

async function billTime(call: MemberCall) {
  const { serviceId } = await readBody(call, z.object({ serviceId: z.uuid() }));
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    const service = await findRow(call, 'services', serviceId, sql);
    if (service.pricing_unit !== 'hourly') throw badRequest('errors.jobs.serviceNotHourly');

    const unbilled = await sql.query<{ id: string; minutes: number }>(
      `select id, ${WHOLE_MINUTES} as minutes
       from time_entries
       where job_id = $1 and coalesce(entry_type, 'work') = 'work' and clock_out is not null
         and billed_job_service_used_id is null`,
      [job.id],
    );
    const minutes = unbilled.reduce((sum, worked) => sum + worked.minutes, 0);
    if (minutes === 0) throw badRequest('errors.jobs.noUnbilledTime');
    const hours = Math.round((minutes / 60) * 100) / 100;
    await sql.query(
      `with labour as (
         insert into job_services_used (job_id, service_id, quantity, unit_price_at_use)
         values ($1, $2, $3, $4) returning id
       )
       update time_entries set billed_job_service_used_id = labour.id from labour where time_entries.id = any ($5)`,
      [job.id, serviceId, hours, service.default_price ?? 0, unbilled.map(({ id }) => id)],
    );
    return { hours };
  });
}
