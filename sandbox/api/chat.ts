/*
 * Serves the members' chat calls: starting a conversation, writing into it, and reading or
 * changing who is in it. Calls that name an existing conversation pass through findConversation
 * before anything is stored or shown, which ties the channel to the caller's business and
 * membership. Ids of people sent by the client pass through findColleagues before anybody is
 * enrolled. A direct conversation keeps the two people it started with, since adding and removing
 * are refused for it.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { validateImageUpload } from '@/rules';
import type { Sql } from '../database';
import { insertRow, insertRows } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';
import { keepFile, upload } from './uploads';

/**
 * The third entry is what the caller needs. Reading the members and removing one ask for less than
 * the rest, so for these two the membership check in findConversation decides.
 */
export const chatRoutes: Route[] = [
  ['POST', '/chat/messages', 'chat:access', addMessage],
  ['POST', '/chat/channels', 'chat:access', startConversation],
  ['GET', '/chat/channels/:channelId/members', 'member', readMembers],
  ['POST', '/chat/channels/:channelId/members', 'chat:access', addMembers],
  ['DELETE', '/chat/channels/:channelId/members', 'member', removeMember],
];

const newMessage = z.object({ channelId: z.uuid(), body: z.string(), attachment: upload });

async function addMessage(call: MemberCall) {
  const { channelId, body, attachment } = await readBody(call, newMessage);
  // Called for its refusals alone. It comes before the photo is stored, so somebody who is not in
  // the conversation leaves no file behind.
  await findConversation(call, channelId);
  // Only photos go into a chat: anything else could bring a script along.
  const photo = (await validateImageUpload(attachment)).ok ? attachment : undefined;
  // A dropped attachment counts as none: blank text with a file that is no photo is refused, while
  // "hello" with the same file is sent and answered with attachmentDropped.
  if (body.trim() === '' && !photo) throw badRequest('errors.mobileApi.typeOrAttach');
  // keepFile is awaited while the values are put together, so the row is written only once the
  // photo has its path. Without a photo both attachment columns stay undefined.
  await insertRow(call.db, 'chat_messages', {
    channel_id: channelId,
    sender_id: call.member.id,
    body,
    attachment_name: photo?.name,
    attachment_storage_path: photo && (await keepFile(call, 'chat-files', { id: channelId }, photo)),
  });
  return attachment && !photo ? { attachmentDropped: true } : {};
}

const people = z.array(z.uuid());
const newConversation = z.object({ memberIds: people, groupName: z.string().trim() });

/** Two people have one conversation between them; a group is always a new one. */
async function startConversation(call: MemberCall) {
  const { memberIds, groupName } = await readBody(call, newConversation);
  // Channel and members are written in one transaction, so a failure while enrolling leaves no
  // channel without people.
  return call.db.transaction(async (sql) => {
    const others = await findColleagues(call, sql, memberIds);
    // What counts is how many colleagues are left, not how many ids were sent. Two ids of which
    // one is inactive leave one colleague, and so give a direct conversation.
    const [first, second] = others;
    if (!first) throw badRequest('errors.chat.pickSomebody');
    const known = second ? undefined : await findDirect(call, sql, first);
    if (known) return { channelId: known };

    // A group without a name gets null rather than an empty string, and a name sent for a direct
    // conversation is ignored.
    const { id } = await insertRow(sql, 'chat_channels', {
      business_id: call.member.businessId,
      type: second ? 'group' : 'direct',
      name: (second && groupName) || null,
    });
    // The caller has to be added here because findColleagues leaves them out, which also keeps
    // them from being enrolled twice.
    await enrol(sql, id, [call.member.id, ...others]);
    return { channelId: id };
  });
}

const enrol = (sql: Sql, channelId: string, memberIds: string[]) =>
  insertRows(
    sql,
    'chat_channel_members',
    memberIds.map((id) => ({ channel_id: channelId, team_member_id: id })),
  );

/**
 * The join gives one row for each of the two people found in a channel, so a count of 2 means both
 * are in it. If A talks with B and with C, a search for A and B counts 2 in the first channel and
 * 1 in the second.
 */
async function findDirect({ member }: MemberCall, sql: Sql, otherId: string): Promise<string | undefined> {
  const [channel] = await sql.query<{ id: string }>(
    `select id from chat_channels join chat_channel_members on channel_id = id
     where type = 'direct' and team_member_id in ($1, $2) group by id having count(*) = 2`,
    [member.id, otherId],
  );
  return channel?.id;
}

/** Those of the ids who work here, without the caller. */
async function findColleagues({ member }: MemberCall, sql: Sql, ids: string[]): Promise<string[]> {
  // Ids that do not fit are dropped without an error, so callers must look at what comes back. An
  // id sent twice returns once, because the rows come from team_members and not from the list.
  const rows = await sql.query<{ id: string }>(
    `select id from team_members where business_id = $1 and is_active and id = any ($2) and id <> $3`,
    [member.businessId, ids, member.id],
  );
  return rows.map(({ id }) => id);
}

interface Conversation {
  id: string;
  type: 'direct' | 'group';
}

/** Only somebody who is in a conversation learns anything of it. */
async function findConversation({ db, member }: MemberCall, channelId: string, sql: Sql = db) {
  // Membership is read as a column instead of a condition, so that the two refusals can differ:
  // 404 for a channel that is unknown or of another business, 403 for one the caller is not in.
  const [found] = await sql.query<Conversation & { is_in: boolean }>(
    `select id, type, exists (
       select from chat_channel_members where channel_id = id and team_member_id = $2
     ) as is_in
     from chat_channels where id = $1 and business_id = $3`,
    [channelId, member.id, member.businessId],
  );
  if (!found) throw new Refusal(404, message('errors.chat.conversationGone'));
  if (!found.is_in) throw new Refusal(403, message('errors.chat.notInConversation'));
  return found;
}

async function readMembers(call: MemberCall) {
  const { id, type } = await findConversation(call, call.id('channelId'));
  // One query reads the whole team with a flag for being in the channel, and the two lists are
  // split from it. Somebody inactive who is still in it stays among the members, but is not
  // offered for adding.
  const people = await call.db.query<{ id: string; fullName: string; isIn: boolean; isActive: boolean }>(
    `select id, full_name as "fullName", is_active as "isActive", exists (
       select from chat_channel_members where channel_id = $1 and team_member_id = id
     ) as "isIn"
     from team_members where business_id = $2 order by full_name, id`,
    [id, call.member.businessId],
  );
  return {
    type,
    members: people
      .filter(({ isIn }) => isIn)
      .map((person) => ({ id: person.id, fullName: person.fullName, isSelf: person.id === call.member.id })),
    addable: people
      .filter(({ isIn, isActive }) => isActive && !isIn)
      .map((person) => ({ id: person.id, fullName: person.fullName })),
  };
}

async function addMembers(call: MemberCall) {
  const { memberIds } = await readBody(call, z.object({ memberIds: people }));
  const { id, type } = await findConversation(call, call.id('channelId'));
  // With a third person in a direct channel, findDirect would return it for every pair among the
  // three.
  if (type === 'direct') throw badRequest('errors.chat.oneToOneCannotAdd');
  const added = await findColleagues(call, call.db, memberIds);
  if (added.length === 0) throw badRequest('errors.chat.nobodyToAdd');
  // Colleagues who are already in the channel are skipped by the conflict clause, so sending the
  // same list twice changes nothing the second time.
  await call.db.query(
    `insert into chat_channel_members (channel_id, team_member_id)
     select $1, unnest($2::uuid[]) on conflict do nothing`,
    [id, added],
  );
}

async function removeMember(call: MemberCall) {
  const { teamMemberId } = await readBody(call, z.object({ teamMemberId: z.uuid() }));
  return call.db.transaction(async (sql) => {
    const { id, type } = await findConversation(call, call.id('channelId'), sql);
    if (type === 'direct') throw badRequest('errors.chat.oneToOneCannotRemove');
    // Counted before the delete, so that a group keeps at least one person. If only one is left it
    // is the caller, as findConversation has just found them in it.
    const members = await sql.query(`select from chat_channel_members where channel_id = $1`, [id]);
    if (members.length === 1) throw badRequest('errors.chat.lastPersonInIt');
    // Returning a value for each deleted row shows whether there was anybody to remove.
    const gone = await sql.query(
      `delete from chat_channel_members where channel_id = $1 and team_member_id = $2 returning 1`,
      [id, teamMemberId],
    );
    if (gone.length === 0) throw badRequest('errors.chat.theyAreNotInIt');
  });
}
