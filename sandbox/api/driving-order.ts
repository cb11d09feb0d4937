import { z } from 'zod';
import { zonedDayWindow } from '@/rules';
import { haversineDistanceMeters } from '@/rules/web/distances';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { spendLookup } from './route-lookups';

export const drivingOrderRoutes: Route[] = [['POST', '/schedule/route', 'jobs:read', orderDay]];

interface Stop {
  id: string;
  lat: number | null;
  lng: number | null;
}
type Place = Stop & { lat: number; lng: number };

const isPlace = (stop: Stop): stop is Place => stop.lat !== null && stop.lng !== null;

async function orderDay(call: MemberCall) {
  const { date } = await readBody(call, z.object({ date: z.iso.date() }));
  const { id: memberId, businessId } = call.member;
  return call.db.transaction(async (sql) => {
    const day = zonedDayWindow(date, await zoneOf(sql, businessId));
    const stops = await sql.query<Stop>(
      `select j.id, (p.address ->> 'lat')::float as lat, (p.address ->> 'lng')::float as lng
       from jobs j left join properties p on p.id = j.property_id
       where j.business_id = $1 and $2 = any (j.assigned_team_member_ids)
         and j.scheduled_start >= $3 and j.scheduled_start < $4
       order by j.scheduled_start, j.id`,
      [businessId, memberId, day.startIso, day.endIsoExclusive],
    );
    const places = stops.filter(isPlace);
    if (places.length > 0 && !(await spendLookup(sql, businessId))) {
      return { jobOrder: [], problem: 'no_allowance' };
    }
    const jobOrder = alongTheRoad(places).map(({ id }) => id);
    await sql.query(
      `insert into route_optimizations (team_member_id, route_date, job_order, unrouted_job_ids, computed_at)
       values ($1, $2, $3, $4, now())
       on conflict (team_member_id, route_date) do update set job_order = excluded.job_order,
         unrouted_job_ids = excluded.unrouted_job_ids, computed_at = excluded.computed_at`,
      [memberId, date, jobOrder, stops.filter((stop) => !isPlace(stop)).map(({ id }) => id)],
    );
    return { jobOrder };
  });
}

/** From the day's first job always on to the nearest that is left. */
function alongTheRoad(places: readonly Place[]): Place[] {
  const left = [...places];
  const route = left.splice(0, 1);
  for (let here = route[0]; here && left.length > 0; here = route.at(-1)) {
    const { lat, lng } = here;
    const ways = left.map((place) => haversineDistanceMeters(lat, lng, place.lat, place.lng));
    route.push(...left.splice(ways.indexOf(Math.min(...ways)), 1));
  }
  return route;
}
