import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest, Refusal } from './refusal';

export const supportRoutes: Route[] = [
  ['POST', '/support', 'member', raiseTicket],
  ['POST', '/support/:ticketId', 'member', reply],
];

const text = z.string().trim();

async function raiseTicket(call: MemberCall) {
  const { subject, message: body } = await readBody(call, z.object({ subject: text, message: text }));
  if (subject === '' || body === '') throw badRequest('errors.support.subjectAndMessage');
  return call.db.transaction(async (sql) => {
    const [ticket] = await sql.query<{ id: string }>(
      `insert into support_tickets (business_id, subject) values ($1, $2) returning id`,
      [call.member.businessId, subject],
    );
    if (!ticket) throw badRequest('errors.support.submitFailed');
    await write(sql, call, ticket.id, body);
    return { ticketId: ticket.id };
  });
}

async function reply(call: MemberCall) {
  const { body } = await readBody(call, z.object({ body: text }));
  if (body === '') throw badRequest('errors.support.messageRequired');
  const [ticket] = await call.db.query<{ id: string; status: string }>(
    `select id, status from support_tickets where id = $1 and business_id = $2`,
    [call.id('ticketId'), call.member.businessId],
  );
  if (!ticket) throw new Refusal(404, message('mobile.support.gone'));
  if (ticket.status !== 'open') throw new Refusal(409, message('support.ticketClosed'));
  await write(call.db, call, ticket.id, body);
  return undefined;
}

const write = (sql: Sql, { member }: MemberCall, ticketId: string, body: string) =>
  sql.query(
    `insert into support_ticket_messages (ticket_id, sender_type, sender_name, body)
     values ($1, 'business', $2, $3)`,
    [ticketId, member.name, body],
  );
