import type { Sql } from '../database';

interface Pin {
  id: string;
  label: string;
  lat: number;
  lng: number;
  /** What they are at; null on the way or in the yard. */
  detail: string | null;
}

/** Where those who are on the clock were last seen during the past half day, as the maps show them. */
export const positionsAtWork = (sql: Sql, businessId: string) =>
  sql.query<Pin>(
    `select distinct on (member.full_name, member.id) member.id, member.full_name as label,
       ping.latitude as lat, ping.longitude as lng, jobs.title as detail
     from team_members member
     join time_entries entry on entry.team_member_id = member.id and entry.clock_out is null
     join service.location_pings ping on ping.team_member_id = member.id and ping.at > now() - interval '12 hours'
     left join jobs on jobs.id = entry.job_id
     where member.business_id = $1 and member.is_active and member.share_location_enabled
     order by member.full_name, member.id, ping.at desc`,
    [businessId],
  );
