/*
 * Decides whether a member's phone may report positions, stores those it sends, and names the job
 * where the member is expected next. Consent, the member's sharing switch and approved leave are
 * read together by readConsent, which also gates recordPings. Leave is judged by the function that
 * leaveOf returns, in the business's zone. Accepted positions also go on to clockByPositions.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { type LeaveWindow, leaveCoversMoment, zonedDayInfo, zonedDayWindow, zonedToday } from '@/rules';
import { clockByPositions } from './auto-clock';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { Refusal } from './refusal';

export const locationRoutes: Route[] = [
  ['GET', '/location/consent', 'member', readConsent],
  ['POST', '/location/consent', 'member', answerConsent],
  ['POST', '/location/pings', 'member', recordPings],
  ['GET', '/auto-clock', 'member', expectAtJob],
];

type Caller = Pick<MemberCall, 'db' | 'member'>;

/** What decides whether the member's phone may tell where they are. */
async function readConsent({ db, member }: Caller) {
  // The left join keeps a member who has never answered; they read as not granted, just like one
  // who said no.
  const [row] = await db.query<{ granted: boolean; sharing: boolean }>(
    `select coalesce(granted, false) as granted, share_location_enabled as sharing
     from team_members left join service.location_consents on team_member_id = id where id = $1`,
    [member.id],
  );
  const isOff = await leaveOf({ db, member });
  return {
    granted: row?.granted ?? false,
    upToDate: row?.granted ?? false,
    shareLocationEnabled: row?.sharing ?? false,
    onTimeOff: isOff(Date.now()),
  };
}

/** Tells of any moment whether the member was or will be on leave. */
async function leaveOf({ db, member }: Caller) {
  // Cast to text, the dates and times stay plain calendar values that no driver can shift to
  // another zone. The rows are loaded once, so testing 200 positions costs no further queries.
  const leave = await db.query<LeaveWindow>(
    `select start_date::text as "startDate", end_date::text as "endDate",
       start_time::text as "startTime", end_time::text as "endTime"
     from time_off_requests where team_member_id = $1 and status = 'approved'`,
    [member.id],
  );
  const zone = await zoneOf(db, member.businessId);
  return (at: string | number) => {
    // A moment is placed on the business's calendar first: 22:30 UTC in a zone two hours ahead is
    // minute 30 of the next day, and it is that day's leave that counts.
    const { isoDate, minutesOfDay } = zonedDayInfo(at, zone);
    return leave.some((off) => leaveCoversMoment(off, isoDate, minutesOfDay));
  };
}

const answer = z.object({ granted: z.boolean(), appVersion: z.string().nullable() });

async function answerConsent(call: MemberCall) {
  const { granted, appVersion } = await readBody(call, answer);
  // There is one row for each member, so a new answer replaces the old one.
  await call.db.query(
    `insert into service.location_consents (team_member_id, granted, app_version) values ($1, $2, $3)
     on conflict (team_member_id)
     do update set granted = excluded.granted, app_version = excluded.app_version, answered_at = now()`,
    [call.member.id, granted, appVersion],
  );
  return readConsent(call);
}

const ping = z.object({
  jobId: z.uuid().nullable(),
  latitude: z.number().min(-90).max(90),
  longitude: z.number().min(-180).max(180),
  at: z.iso.datetime(),
});

async function recordPings(call: MemberCall) {
  const { db, member } = call;
  const { pings } = await readBody(call, z.object({ pings: z.array(ping).min(1).max(200) }));
  const { upToDate, shareLocationEnabled, onTimeOff } = await readConsent(call);
  if (!upToDate || !shareLocationEnabled) throw new Refusal(409, message('jobs.location.sharingDisabled'));
  // Each position is judged by its own time, because a batch can hold some from before and some
  // from during a leave. Those during leave are not stored, and a job of another business is
  // stored as null.
  const isOff = await leaveOf(call);
  // A phone that has had no answer sends the same positions again.
  await db.query(
    `insert into service.location_pings (team_member_id, at, job_id, latitude, longitude)
     select $1, ping.at, jobs.id, ping.latitude, ping.longitude
     from jsonb_to_recordset($3) as ping (at timestamptz, "jobId" uuid, latitude float, longitude float)
     left join jobs on jobs.id = ping."jobId" and jobs.business_id = $2
     on conflict do nothing`,
    [member.id, member.businessId, JSON.stringify(pings.filter(({ at }) => !isOff(at)))],
  );
  // This gets all the positions, those during leave too, along with isOff to tell them apart.
  await clockByPositions(call, pings, isOff);
  // This is about leave at the time of the call, whatever the times of the positions.
  return { stopTracking: onTimeOff };
}

/** The member's next job of today on which they have spent no time yet. */
async function expectAtJob({ db, member }: MemberCall) {
  const isOff = await leaveOf({ db, member });
  if (isOff(Date.now())) return { jobId: null };
  const zone = await zoneOf(db, member.businessId);
  // The day runs from local midnight up to but not including the next, so a job at that next
  // midnight belongs to tomorrow.
  const today = zonedDayWindow(zonedToday(zone), zone);
  // One time entry of the member on a job rules it out. A job whose start has passed still counts
  // while it has none, and a business without a settings row gets no job.
  const [next] = await db.query<{ id: string }>(
    `select jobs.id from jobs join service.business_settings using (business_id)
     where business_id = $1 and auto_clock_enabled and $2 = any (assigned_team_member_ids)
       and scheduled_start >= $3 and scheduled_start < $4
       and not exists (select from time_entries where job_id = jobs.id and team_member_id = $2)
     order by scheduled_start, jobs.id limit 1`,
    [member.businessId, member.id, today.startIso, today.endIsoExclusive],
  );
  return { jobId: next?.id ?? null };
}
