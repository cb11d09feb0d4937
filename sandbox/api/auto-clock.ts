import {
  formatTimeOfDay,
  startOfZonedDay,
  toMs,
  type WorkingHoursRow,
  workingHoursWindow,
  zonedDayInfo,
} from '@/rules';
import { decideAutoClockOff, decideAutoClockOn } from '@/rules/web/auto-clock';
import { haversineDistanceMeters, resolveArrivalRadiusMeters } from '@/rules/web/distances';
import { textsIn } from '../texts';
import type { MemberCall } from './frame';

interface Position {
  jobId: string | null;
  latitude: number;
  longitude: number;
  at: string;
}

interface Visit {
  id: string;
  title: string;
  lat: number;
  lng: number;
  zone: string;
  language: string | null;
  radius: number | null;
  hours: WorkingHoursRow[] | null;
}

interface Entry {
  id: string;
  jobId: string | null;
  clockIn: string;
  clockOut: string | null;
}

/**
 * Clocks the member on where they arrive at a job and off where they leave it, in a business that wants it so. A
 * phone sends its positions late and together: each counts for its own moment.
 */
export async function clockByPositions(
  call: MemberCall,
  positions: readonly Position[],
  isOff: (at: string) => boolean,
): Promise<void> {
  for (const position of positions.toSorted((a, b) => toMs(a.at) - toMs(b.at))) {
    const visit = position.jobId && (await findVisit(call, position.jobId));
    if (visit) await clockAt(call, visit, position, isOff(position.at));
  }
}

async function findVisit({ db, member }: MemberCall, jobId: string): Promise<Visit | undefined> {
  const [visit] = await db.query<Visit>(
    `select jobs.id, jobs.title, (address ->> 'lat')::float as lat, (address ->> 'lng')::float as lng,
       coalesce(timezone, 'UTC') as zone, language, arrival_radius_meters as radius, working_hours as hours
     from jobs join properties on properties.id = property_id join businesses on businesses.id = jobs.business_id
     join service.business_settings settings on settings.business_id = jobs.business_id
     where jobs.id = $1 and jobs.business_id = $2 and auto_clock_enabled
       and address ->> 'lat' is not null and address ->> 'lng' is not null`,
    [jobId, member.businessId],
  );
  return visit;
}

async function clockAt(
  call: MemberCall,
  visit: Visit,
  { latitude, longitude, at }: Position,
  onTimeOff: boolean,
) {
  const { db, member } = call;
  const arrivalRadiusMeters = resolveArrivalRadiusMeters(visit.radius);
  const distanceTo = (lat: number, lng: number) => haversineDistanceMeters(visit.lat, visit.lng, lat, lng);
  const facts = { enabled: true, arrivalRadiusMeters, distanceMeters: distanceTo(latitude, longitude) };

  const today = startOfZonedDay(zonedDayInfo(at, visit.zone).isoDate, visit.zone);
  const worked = await db.query<Entry>(
    `select id, job_id as "jobId", clock_in as "clockIn", clock_out as "clockOut" from time_entries
     where team_member_id = $1 and (clock_in >= $2 or clock_out is null or clock_out > $3) order by clock_in desc`,
    [member.id, today, at],
  );
  const on = decideAutoClockOn({
    ...facts,
    hasOpenEntry: worked.some(({ clockOut }) => !clockOut || toMs(clockOut) > toMs(at)),
    workedThisJobToday: worked.some(({ jobId }) => jobId === visit.id),
    onTimeOff,
    window: workingHoursWindow(visit.hours, visit.zone, at),
    at,
  });
  if (on.clockOn) {
    await db.query(
      `insert into time_entries (business_id, team_member_id, job_id, entry_type, clock_in, source)
       values ($1, $2, $3, 'work', $4, 'auto')`,
      [member.businessId, member.id, visit.id, on.at],
    );
    return tell(call, visit, 'clockedOn', on.at);
  }

  const entry = worked.find(({ clockOut }) => !clockOut) ?? null;
  const seen = await db.query<{ at: string; latitude: number; longitude: number }>(
    `select at, latitude, longitude from service.location_pings
     where team_member_id = $1 and job_id = $2 and at >= $3 and at <= $4 order by at desc`,
    [member.id, visit.id, entry?.clockIn ?? at, at],
  );
  const onSite = seen.find((ping) => distanceTo(ping.latitude, ping.longitude) <= arrivalRadiusMeters);
  const off = decideAutoClockOff({ ...facts, entry, jobId: visit.id, lastOnSiteAt: onSite?.at, now: at });
  if (!entry || !off.clockOff) return;
  await db.query(`update time_entries set clock_out = $2 where id = $1`, [entry.id, off.at]);
  await tell(call, visit, 'clockedOff', off.at);
}

async function tell(
  { db, userId, member }: MemberCall,
  visit: Visit,
  what: 'clockedOn' | 'clockedOff',
  at: string,
) {
  const t = textsIn(visit.language);
  await db.query(
    `insert into notifications (business_id, user_id, type, title, body, link) values ($1, $2, 'auto_clock', $3, $4, $5)`,
    [
      member.businessId,
      userId,
      t(`notifications.autoClock.${what}`, { time: formatTimeOfDay(at, visit.zone, visit.language) }),
      t(`notifications.autoClock.${what}Body`, { job: visit.title }),
      `/jobs/${visit.id}`,
    ],
  );
}
