import { z } from 'zod';
import { type LeaveWindow, leaveCoversMoment, zonedDayInfo } from '@/rules';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';

export const locationRoutes: Route[] = [
  ['GET', '/location/consent', 'member', readConsent],
  ['POST', '/location/consent', 'member', answerConsent],
];

/** What decides whether the member's phone may tell where they are. */
export async function readConsent({ db, member }: Pick<MemberCall, 'db' | 'member'>) {
  const [row] = await db.query<{ granted: boolean; sharing: boolean }>(
    `select coalesce(granted, false) as granted, share_location_enabled as sharing
     from team_members left join service.location_consents on team_member_id = id where id = $1`,
    [member.id],
  );
  const leave = await db.query<LeaveWindow>(
    `select start_date::text as "startDate", end_date::text as "endDate",
       start_time::text as "startTime", end_time::text as "endTime"
     from time_off_requests where team_member_id = $1 and status = 'approved'`,
    [member.id],
  );
  const now = zonedDayInfo(Date.now(), await zoneOf(db, member.businessId));
  return {
    granted: row?.granted ?? false,
    upToDate: row?.granted ?? false,
    shareLocationEnabled: row?.sharing ?? false,
    onTimeOff: leave.some((off) => leaveCoversMoment(off, now.isoDate, now.minutesOfDay)),
  };
}

const answer = z.object({ granted: z.boolean(), appVersion: z.string().nullable() });

async function answerConsent(call: MemberCall) {
  const { granted, appVersion } = await readBody(call, answer);
  await call.db.query(
    `insert into service.location_consents (team_member_id, granted, app_version) values ($1, $2, $3)
     on conflict (team_member_id)
     do update set granted = excluded.granted, app_version = excluded.app_version, answered_at = now()`,
    [call.member.id, granted, appVersion],
  );
  return readConsent(call);
}
