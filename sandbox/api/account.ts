/*
 * Lets a member see what deleting the account involves and then ask for it. A member's own account
 * goes at once, in one transaction, while a business only gets a purge date, which its owner can
 * clear again. Both routes look up ownership in the database, and an owner who wants to leave must
 * first hand the business over or schedule it for deletion.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';
import { settingsOf } from './settings';

export const accountRoutes: Route[] = [
  ['GET', '/account/deletion', 'member', readDeletion],
  ['POST', '/account/deletion', 'member', requestDeletion],
];

/**
 * Also used by scheduleBusiness, which compares the typed name with the businessName given here,
 * so the client is shown exactly the text that it must send back.
 */
async function readDeletion({ db, member }: MemberCall) {
  const [business] = await db.query<{ name: string }>(`select name from businesses where id = $1`, [
    member.businessId,
  ]);
  return {
    isOwner: await isOwner(db, member.id),
    purgeAfter: (await settingsOf(db, member.businessId)).purge_after,
    transferCandidates: await db.query(
      `select id, full_name, coalesce(email, '') as email from team_members
       where business_id = $1 and id <> $2 and is_active and user_id is not null order by full_name, id`,
      [member.businessId, member.id],
    ),
    businessName: business?.name ?? '',
  };
}

async function isOwner(sql: Sql, memberId: string): Promise<boolean> {
  const owned = await sql.query(`select 1 from team_members where id = $1 and role = 'owner'`, [memberId]);
  return owned.length > 0;
}

/**
 * The optional fields are not tied to an action here; requestDeletion and its helpers refuse when
 * one that they need is absent or does not fit.
 */
const deletion = z.object({
  action: z.enum(['delete-me', 'delete-business', 'cancel-business']),
  ownerChoice: z.enum(['transfer', 'delete-business']).optional(),
  successorId: z.uuid().optional(),
  confirmName: z.string().optional(),
});

async function requestDeletion(call: MemberCall) {
  const { action, ownerChoice, successorId, confirmName } = await readBody(call, deletion);
  const ownsBusiness = await isOwner(call.db, call.member.id);
  if (action === 'cancel-business') {
    if (!ownsBusiness) throw new Refusal(403, message('errors.account.ownerOnlyCancel'));
    await setPurge(call, false);
    return { outcome: 'business-kept' };
  }
  if (action === 'delete-business') {
    if (!ownsBusiness) throw new Refusal(403, message('errors.account.ownerOnlyDelete'));
    return scheduleBusiness(call, confirmName);
  }
  // From here on the action is delete-me. A member who owns nothing goes straight to the
  // transaction, and any ownerChoice they sent is ignored.
  if (ownsBusiness) {
    if (ownerChoice === 'delete-business') return scheduleBusiness(call, confirmName);
    if (ownerChoice !== 'transfer') throw badRequest('errors.account.handOverOrDelete');
  }
  // One transaction for both steps: when handOver refuses the successor it throws before anything
  // of the leaving member is cleared.
  await call.db.transaction(async (sql) => {
    if (ownsBusiness) await handOver(sql, call, successorId);
    await deleteAccount(sql, call);
  });
  return { outcome: 'account-deleted' };
}

async function scheduleBusiness(call: MemberCall, confirmName: string | undefined) {
  const { businessName: name } = await readDeletion(call);
  if (confirmName !== name) throw new Refusal(400, message('errors.account.typeNameToConfirm', { name }));
  await setPurge(call, true);
  return { outcome: 'business-scheduled' };
}

/**
 * Without an else the case gives null, so isDue false clears the date. Scheduling again counts 30
 * days afresh from now.
 */
async function setPurge({ db, member }: MemberCall, isDue: boolean) {
  // The result is not used. The update below changes an existing settings row and never inserts
  // one, so keep this call ahead of it.
  await settingsOf(db, member.businessId);
  await db.query(
    `update service.business_settings set purge_after = case when $2 then now() + interval '30 days' end
     where business_id = $1`,
    [member.businessId, isDue],
  );
}

/**
 * The where clause repeats the conditions of transferCandidates in readDeletion; change them
 * together. Since the update itself checks them, someone deactivated after the list was read is
 * refused.
 */
async function handOver(sql: Sql, { member }: MemberCall, successorId: string | undefined) {
  const successors = await sql.query(
    `update team_members set role = 'owner', role_id = null
     where id = $1 and id <> $2 and business_id = $3 and is_active and user_id is not null returning id`,
    [successorId, member.id, member.businessId],
  );
  if (successors.length === 0) throw badRequest('errors.account.chooseSomeoneOnTeam');
}

/** The sign-in and what is personal go; the name stays on the work that the member did. */
async function deleteAccount(sql: Sql, { userId }: MemberCall) {
  // Finds the rows by user_id, so it runs before the account is deleted.
  await sql.query(
    `update team_members
     set is_active = false, email = null, phone = null, address = null, next_of_kin_name = null,
       next_of_kin_phone = null, avatar_url = null, share_location_enabled = false
     where user_id = $1`,
    [userId],
  );
  await sql.query(`delete from auth.users where id = $1`, [userId]);
}
