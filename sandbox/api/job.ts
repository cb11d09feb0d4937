import type { Sql } from '../database';
import type { Row, TableName } from '../rows';
import type { MemberCall } from './frame';
import { findRow } from './own-row';

/** The job of the path. */
export const findJob = (call: MemberCall, sql?: Sql) => findRow(call, 'jobs', call.id('jobId'), sql);

type JobTable = Extract<TableName, `job_${string}`>;

/** Takes a row off the job of the path and gives it; undefined when it was gone already. */
export async function removeFromJob<Table extends JobTable>(call: MemberCall, table: Table, id: string) {
  const job = await findJob(call);
  const [gone] = await call.db.query<Row<Table>>(
    `delete from ${table} where id = $1 and job_id = $2 returning *`,
    [call.id(id), job.id],
  );
  return gone;
}

/** The zone of the business: wall times from its forms are meant there. */
export async function zoneOf(sql: Sql, businessId: string): Promise<string> {
  const [row] = await sql.query<{ timezone: string | null }>(
    `select timezone from businesses where id = $1`,
    [businessId],
  );
  return row?.timezone ?? 'UTC';
}
