import { z } from 'zod';
import { message } from '@/i18n';
import { minutesFromClock } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { textsIn } from '../texts';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';

export const timeOffRoutes: Route[] = [
  ['POST', '/time-off', 'member', askForTimeOff],
  ['PATCH', '/time-off/:requestId', 'team:manage', answerTimeOff],
  ['DELETE', '/time-off/:requestId', 'member', removeTimeOff],
];

const clock = z
  .string()
  .regex(/^([01]\d|2[0-3]):[0-5]\d$/)
  .nullable();
const leave = z.object({
  startDate: z.iso.date(),
  endDate: z.iso.date(),
  startTime: clock,
  endTime: clock,
  reason: z.string().nullable(),
});

async function askForTimeOff(call: MemberCall) {
  const { startDate, endDate, startTime, endTime, reason } = await readBody(call, leave);
  const [from, to] = [minutesFromClock(startTime), minutesFromClock(endTime)];
  if (endDate < startDate) throw badRequest('errors.team.validDateRange');
  if ((from === null) !== (to === null)) throw badRequest('errors.team.bothStartAndEnd');
  if (from !== null && startDate !== endDate) throw badRequest('errors.team.partDaySingleDay');
  if (from !== null && to !== null && to <= from) throw badRequest('errors.team.endAfterStartTimeOff');

  const { id, businessId, name: requester } = call.member;
  await call.db.query(
    `insert into time_off_requests (business_id, team_member_id, start_date, end_date, start_time, end_time, reason)
     values ($1, $2, $3, $4, $5, $6, $7)`,
    [businessId, id, startDate, endDate, startTime, endTime, reason],
  );

  const [business] = await call.db.query<{ language: string | null }>(
    `select language from businesses where id = $1`,
    [businessId],
  );
  const t = textsIn(business?.language ?? null);
  const period = startDate === endDate ? startDate : `${startDate} – ${endDate}`;
  await call.db.query(
    `insert into notifications (business_id, user_id, type, title, body, link)
     select member.business_id, member.user_id, 'time_off', $3, $4, $5
     from team_members member left join business_roles role on role.id = member.role_id
     where member.business_id = $1 and member.id <> $2 and member.is_active and member.user_id is not null
       and (member.role = 'owner' or 'team:manage' = any (role.permissions))`,
    [
      businessId,
      id,
      t('notifications.timeOff.toApprove'),
      t('notifications.timeOff.toApproveBody', { requester, period }),
      '/requests',
    ],
  );
  return undefined;
}

const decision = z.object({ status: z.enum(['approved', 'declined']), note: z.string().nullable() });

async function answerTimeOff(call: MemberCall) {
  const { status, note } = await readBody(call, decision);
  const answered = await call.db.query(
    `update time_off_requests set status = $3, decision_note = $4
     where id = $1 and business_id = $2 and status = 'pending' returning id`,
    [call.id('requestId'), call.member.businessId, status, note],
  );
  if (answered.length > 0) return undefined;
  await findRequest(call);
  throw badRequest('errors.team.requestAlreadyAnswered');
}

async function removeTimeOff(call: MemberCall) {
  const request = await findRequest(call);
  const isOwn = request.team_member_id === call.member.id;
  if (!isOwn && !roleHasPermission(call.member.permissions, 'team:manage')) {
    throw new Refusal(403, 'Your role does not include this (team:manage).');
  }
  await call.db.query(`delete from time_off_requests where id = $1`, [request.id]);
  return undefined;
}

async function findRequest(call: MemberCall) {
  const [request] = await call.db.query<{ id: string; team_member_id: string }>(
    `select id, team_member_id from time_off_requests where id = $1 and business_id = $2`,
    [call.id('requestId'), call.member.businessId],
  );
  if (!request) throw new Refusal(404, message('errors.team.requestGone'));
  return request;
}
