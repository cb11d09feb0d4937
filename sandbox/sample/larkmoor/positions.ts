import type { Sql } from '../../database';
import { BUSINESS } from './business';

/** The phones of those at work have just told where they are: a street away from their last job. */
export async function reportPositions(sql: Sql): Promise<void> {
  await sql.query(
    `insert into service.location_pings (team_member_id, at, job_id, latitude, longitude)
     select distinct on (entry.team_member_id) entry.team_member_id, now() - interval '3 minutes', entry.job_id,
       entry.clock_in_latitude + 0.002, entry.clock_in_longitude - 0.003
     from time_entries entry join team_members member on member.id = entry.team_member_id
     where entry.business_id = $1 and member.share_location_enabled and entry.clock_in_latitude is not null
     order by entry.team_member_id, entry.clock_in desc`,
    [BUSINESS],
  );
}
