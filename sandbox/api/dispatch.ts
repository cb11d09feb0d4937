import { toDateTimeLocalValue, zonedDayWindow, zonedToday } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { rankByDriveTime, shortlistByStraightLine } from '@/rules/web/nearest-technicians';
import type { MemberCall, Route } from './frame';
import { findJob, zoneOf } from './job';
import { positionsAtWork } from './positions';
import { spendLookup } from './route-lookups';

export const dispatchRoutes: Route[] = [
  ['GET', '/dispatch-map', 'dispatch:read', drawMap],
  ['GET', '/jobs/:jobId/nearest', 'team:viewLocations', findNearest],
];

interface PlacedJob {
  id: string;
  title: string;
  customer: string | null;
  starts: string;
  lat: number;
  lng: number;
}

async function drawMap({ db, member }: MemberCall) {
  const { businessId, permissions } = member;
  const zone = await zoneOf(db, businessId);
  const today = zonedDayWindow(zonedToday(zone), zone);
  const jobs = await db.query<PlacedJob>(
    `select j.id, j.title, c.full_name as customer, j.scheduled_start as starts,
       (p.address ->> 'lat')::float as lat, (p.address ->> 'lng')::float as lng
     from jobs j join properties p on p.id = j.property_id left join customers c on c.id = j.customer_id
     where j.business_id = $1 and j.scheduled_start >= $2 and j.scheduled_start < $3
       and p.address ->> 'lat' is not null and p.address ->> 'lng' is not null
     order by j.scheduled_start, j.id`,
    [businessId, today.startIso, today.endIsoExclusive],
  );
  const canSeePeople = roleHasPermission(permissions, 'team:viewLocations');
  const people = canSeePeople ? await positionsAtWork(db, businessId) : [];
  return {
    jobs: jobs.map(({ id, title, customer, starts, lat, lng }) => ({
      id,
      lat,
      lng,
      label: title,
      detail: [toDateTimeLocalValue(starts, zone).slice(11), customer].filter(Boolean).join(' · '),
      route: `/job/${id}`,
    })),
    people,
    canSeePeople,
  };
}

/** A van in town, with a third more road than the straight line. */
const METERS_PER_MINUTE = 400;

async function findNearest(call: MemberCall) {
  const job = await findJob(call);
  const { businessId } = call.member;
  const [site] = await call.db.query<{ lat: number; lng: number }>(
    `select (address ->> 'lat')::float as lat, (address ->> 'lng')::float as lng from properties
     where id = $1 and address ->> 'lat' is not null and address ->> 'lng' is not null`,
    [job.property_id],
  );
  if (!site) return { technicians: [], limitReached: false };

  const nearby = shortlistByStraightLine(await positionsAtWork(call.db, businessId), site);
  const isPaid = nearby.length === 0 || (await spendLookup(call.db, businessId));
  const technicians = nearby.map(({ id, label, straightLineMeters }) => ({
    teamMemberId: id,
    name: label,
    straightLineMeters,
    driveMinutes: isPaid ? Math.round(straightLineMeters / METERS_PER_MINUTE) : null,
  }));
  return { technicians: rankByDriveTime(technicians), limitReached: !isPaid };
}
