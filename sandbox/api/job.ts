import { message } from '@/i18n';
import type { Sql } from '../database';
import type { MemberCall } from './frame';
import { Refusal } from './refusal';

export interface JobRow {
  id: string;
  title: string;
  customer_id: string | null;
  property_id: string | null;
  trade_config_id: string | null;
  workflow_stage_key: string;
  scheduled_start: string | null;
  assigned_team_member_ids: string[];
}

/** The job of the path; refuses one that is gone or another business's. */
export async function findJob(call: MemberCall, sql: Sql = call.db): Promise<JobRow> {
  const [job] = await sql.query<JobRow>(
    `select id, title, customer_id, property_id, trade_config_id, workflow_stage_key, scheduled_start,
       assigned_team_member_ids
     from jobs where id = $1 and business_id = $2`,
    [call.id('jobId'), call.member.businessId],
  );
  if (!job) throw new Refusal(404, message('errors.jobs.gone'));
  return job;
}

/** The zone of the business: wall times from its forms are meant there. */
export async function zoneOf(sql: Sql, businessId: string): Promise<string> {
  const [row] = await sql.query<{ timezone: string | null }>(
    `select timezone from businesses where id = $1`,
    [businessId],
  );
  return row?.timezone ?? 'UTC';
}
