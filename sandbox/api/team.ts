/*
 * Manages the people of a business: invitations, roles, working hours, time entries, commission,
 * photos and calendar links. Many routes are open to every member, so the finer check happens in
 * the handlers: findOwn lets members at their own record and, where asked, managers at those of
 * others, while changeRole demands team:manage itself. Role and commission changes write plain
 * rows, and a role is stored on the member as both key and id, which must be changed together.
 */
import { z } from 'zod';
import { type MessageKey, message } from '@/i18n';
import { COMMISSION_BASES } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { businessHoursSchema } from '@/rules/web/schemas/business';
import { createAccounts } from '../accounts';
import type { Sql } from '../database';
import { updateRow } from '../rows';
import { PASSWORD } from '../sample';
import { demand, type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';
import { writeTime } from './time';
import { keepFile, upload } from './uploads';

export const teamRoutes: Route[] = [
  ['POST', '/team', 'team:invite', inviteMember],
  ['DELETE', '/team/:memberId', 'team:manage', setActive],
  ['PATCH', '/team/:memberId', 'member', changeMember],
  ['POST', '/team/:memberId/time', 'member', addHours],
  ['POST', '/team/:memberId/commission', 'team:manage', saveCommission],
  ['DELETE', '/team/:memberId/commission', 'team:manage', stopCommission],
  ['POST', '/team/:memberId/avatar', 'member', changePhoto],
  ['POST', '/team/:memberId/calendar-token', 'member', changeCalendarLink],
];

const invitation = z.object({ fullName: z.string().trim(), email: z.string().trim(), roleId: z.uuid() });

/** There is no page here on which the invited could choose a password, so they get the sample's. */
async function inviteMember(call: MemberCall) {
  const { fullName, email, roleId } = await readBody(call, invitation);
  if (fullName === '' || email === '') throw badRequest('errors.team.allFieldsRequired');
  if (!z.email().safeParse(email).success) throw badRequest('errors.validation.email');
  // Account and membership are created in one transaction, so a failure does not leave an account
  // that belongs to no business.
  await call.db.transaction(async (sql) => {
    const role = await findRole(sql, call.member.businessId, roleId);
    const known = await sql.query(`select 1 from auth.users where lower(email) = lower($1)`, [email]);
    if (known.length > 0) throw badRequest('errors.team.alreadyMember');
    const [userId] = await createAccounts(sql, [{ email, password: PASSWORD }]);
    await sql.query(
      `insert into team_members (business_id, user_id, full_name, email, role, role_id, joined_at)
       values ($1, $2, $3, $4, $5, $6, now())`,
      [call.member.businessId, userId, fullName, email, role.key, role.id],
    );
  });
}

/**
 * The business is part of the condition, so the id of another business's role is refused like one
 * that does not exist.
 */
async function findRole(sql: Sql, businessId: string, roleId: string) {
  const [role] = await sql.query<{ id: string; key: string }>(
    `select id, key from business_roles where id = $1 and business_id = $2`,
    [roleId, businessId],
  );
  if (!role) throw badRequest('errors.team.selectValidRole');
  return role;
}

/** The member of the path. */
const findColleague = (call: MemberCall) => findRow(call, 'team_members', call.id('memberId'));

/** A record that belongs to its member; a manager may change some of them as well. */
async function findOwn(call: MemberCall, refusal: MessageKey, { orManaged = false } = {}) {
  const colleague = await findColleague(call);
  // Managers get through only if the caller passes orManaged; by default not even team:manage
  // opens a colleague's record.
  const may = orManaged && roleHasPermission(call.member.permissions, 'team:manage');
  if (colleague.id !== call.member.id && !may) throw new Refusal(403, message(refusal));
  return colleague;
}

/**
 * Serves both directions although its route is a DELETE: active false removes a member and true
 * brings them back. The row is kept in either case.
 */
async function setActive(call: MemberCall) {
  const { active } = await readBody(call, z.object({ active: z.boolean() }));
  const { id, role, user_id: userId } = await findColleague(call);
  // Whoever has deleted their account has nothing to sign in with.
  if (active && !userId) throw badRequest('mobile.gone.teamMember');
  if (role === 'owner') throw new Refusal(403, 'The owner cannot be removed.');
  await updateRow(call.db, 'team_members', id, { is_active: active });
}

const optional = z.string().nullable();
/**
 * Strict because changeMember spreads part of this object into a column update: an extra key such
 * as role must be refused here, not reach the table.
 */
const details = z.strictObject({
  fullName: z.string().trim(),
  phone: optional,
  nextOfKinName: optional,
  nextOfKinPhone: optional,
  address: z
    .strictObject({
      line1: z.string(),
      line2: z.string().optional(),
      city: z.string(),
      region: z.string(),
      postalCode: z.string(),
      country: z.string(),
    })
    .nullable(),
});

const memberChange = z.object({
  roleId: z.uuid().optional(),
  workingHours: z.array(businessHoursSchema).length(7).optional(),
  details: details.optional(),
});

async function changeMember(call: MemberCall) {
  const change = await readBody(call, memberChange);
  // Exactly one kind of change per request. zod has dropped unknown keys by now, so an empty body
  // or one with only foreign keys counts 0 and is refused, as is roleId together with details,
  // which counts 2.
  if (Object.keys(change).length !== 1) throw badRequest('errors.validation.checkTheForm');
  if (change.roleId) await changeRole(call, change.roleId);
  if (change.workingHours) {
    const { id } = await findOwn(call, 'errors.team.onlyOwnHours', { orManaged: true });
    await updateRow(call.db, 'team_members', id, { working_hours: change.workingHours });
  }
  if (change.details) {
    const { id } = await findOwn(call, 'errors.team.onlyOwnDetails', { orManaged: true });
    // The fields taken out here need other column names. What remains, phone and address, is
    // called the same in the table and is spread as it is.
    const { fullName, nextOfKinName, nextOfKinPhone, ...details } = change.details;
    // At least one letter of any script is required, so "Zoë" and "李" pass while "123" and an
    // empty name do not.
    if (!/\p{L}/u.test(fullName)) throw badRequest('errors.team.nameNeedsALetter');
    await updateRow(call.db, 'team_members', id, {
      ...details,
      full_name: fullName,
      next_of_kin_name: nextOfKinName,
      next_of_kin_phone: nextOfKinPhone,
    });
  }
}

async function changeRole(call: MemberCall, roleId: string) {
  // The route lets in any member, for the sake of their own details, so the permission has to be
  // demanded here.
  demand(call.member, 'team:manage');
  const colleague = await findColleague(call);
  if (colleague.role === 'owner') throw new Refusal(403, 'The owner keeps every permission.');
  const role = await findRole(call.db, call.member.businessId, roleId);
  await updateRow(call.db, 'team_members', colleague.id, { role: role.key, role_id: role.id });
}

const hours = z.object({
  clockInLocal: z.string(),
  clockOutLocal: z.string().optional(),
  jobId: z.uuid().nullable(),
});

async function addHours(call: MemberCall) {
  const { jobId, ...times } = await readBody(call, hours);
  const { id } = await findOwn(call, 'errors.team.onlyOwnTimeEntries', { orManaged: true });
  const { businessId } = call.member;
  await call.db.transaction(async (sql) => {
    // The job is looked up through the transaction's own connection, and a time entry without a
    // job skips this step.
    if (jobId) await findRow(call, 'jobs', jobId, sql);
    await writeTime(
      sql,
      { businessId, memberId: id, jobId, ...times, entryType: 'work' },
      'errors.timesheets.endAfterStart',
    );
  });
}

async function saveCommission(call: MemberCall) {
  const { percent, basis } = await readBody(call, z.object({ percent: z.number(), basis: z.string() }));
  // Both ends are allowed: 0 and 100 pass, 100.5 does not.
  if (percent < 0 || percent > 100) throw badRequest('errors.team.commissionPercentRange');
  if (!COMMISSION_BASES.some((each) => each === basis)) throw badRequest('errors.team.commissionBasis');
  const { id } = await findColleague(call);
  // There is one rule per member, so saving again overwrites it. Setting is_active also revives a
  // rule that stopCommission had switched off.
  await call.db.query(
    `insert into commission_rules (business_id, team_member_id, percent, basis) values ($1, $2, $3, $4)
     on conflict (business_id, team_member_id)
     do update set percent = excluded.percent, basis = excluded.basis, is_active = true`,
    [call.member.businessId, id, percent, basis],
  );
}

async function stopCommission(call: MemberCall) {
  const { id } = await findColleague(call);
  // The rule is only switched off, so its percentage and basis stay in the row.
  await call.db.query(`update commission_rules set is_active = false where team_member_id = $1`, [id]);
}

/**
 * In seconds, with leap days left out: 3650 days of 86,400 seconds make 315,360,000.
 */
const TEN_YEARS = 10 * 365 * 24 * 60 * 60;

async function changePhoto(call: MemberCall) {
  const { avatar } = await readBody(call, z.object({ avatar: upload }));
  // Without orManaged, so even a manager cannot change someone else's photo.
  const { id } = await findOwn(call, 'errors.team.onlyOwnPhoto');
  if (!avatar) throw badRequest('errors.common.choosePhoto');
  // The file is stored first because the link is made from the path this gives back. Resolving
  // that link against the request's URL makes a relative one absolute before it is saved.
  const path = await keepFile(call, 'avatars', { id }, avatar);
  // A list of the team shows it without asking for a link first.
  const link = new URL(call.storage.link('avatars', path, TEN_YEARS) ?? '', call.request.url);
  await updateRow(call.db, 'team_members', id, { avatar_url: link.href });
}

async function changeCalendarLink(call: MemberCall) {
  await readBody(call, z.object({}));
  const { id } = await findOwn(call, 'errors.team.onlyOwnCalendarLink');
  // The new random token overwrites the old one, so the row no longer matches a link made with the
  // earlier token.
  await call.db.query(`update team_members set calendar_feed_token = gen_random_uuid() where id = $1`, [id]);
}
