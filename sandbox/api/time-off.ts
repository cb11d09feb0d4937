import { z } from 'zod';
import { minutesFromClock } from '@/rules';
import type { Sql } from '../database';
import { updateRow } from '../rows';
import { textsIn } from '../texts';
import { demand, type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest } from './refusal';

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

  const t = await businessTexts(call);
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
}

async function businessTexts({ db, member }: MemberCall) {
  const [business] = await db.query<{ language: string | null }>(
    `select language from businesses where id = $1`,
    [member.businessId],
  );
  return textsIn(business?.language ?? null);
}

const decision = z.object({ status: z.enum(['approved', 'declined']), note: z.string().nullable() });

async function answerTimeOff(call: MemberCall) {
  const { status, note } = await readBody(call, decision);
  const t = await businessTexts(call);
  await call.db.transaction(async (sql) => {
    const request = await findRequest(call, sql);
    if (request.status !== 'pending') throw badRequest('errors.team.requestAlreadyAnswered');
    await updateRow(sql, 'time_off_requests', request.id, { status, decision_note: note });
    const body = status === 'declined' && note ? 'declinedBodyWithNote' : (`${status}Body` as const);
    const { start_date: from, end_date: to, team_member_id: memberId } = request;
    await sql.query(
      `insert into notifications (business_id, user_id, type, title, body, link)
       select business_id, user_id, 'time_off', $2, $3, $4 from team_members
       where id = $1 and user_id is not null`,
      [
        memberId,
        t(`notifications.timeOff.${status}`),
        t(`notifications.timeOff.${body}`, { from, to, note: note ?? '' }),
        `/team/${memberId}`,
      ],
    );
  });
}

async function removeTimeOff(call: MemberCall) {
  const request = await findRequest(call);
  if (request.team_member_id !== call.member.id) demand(call.member, 'team:manage');
  await call.db.query(`delete from time_off_requests where id = $1`, [request.id]);
}

const findRequest = (call: MemberCall, sql?: Sql) =>
  findRow(call, 'time_off_requests', call.id('requestId'), sql);
