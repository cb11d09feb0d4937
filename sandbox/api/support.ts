/*
 * Lets a member open a support ticket and add messages to it while it is open. Both ways end in
 * write, which stores the text under the member's name.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';

export const supportRoutes: Route[] = [
  ['POST', '/support', 'member', raiseTicket],
  ['POST', '/support/:ticketId', 'member', reply],
];

const text = z.string().trim();

async function raiseTicket(call: MemberCall) {
  // The field is renamed because message is already the translation function here.
  const { subject, message: body } = await readBody(call, z.object({ subject: text, message: text }));
  if (subject === '' || body === '') throw badRequest('errors.support.subjectAndMessage');
  // Ticket and first message are stored together or not at all, so no ticket is left without text.
  return call.db.transaction(async (sql) => {
    const { id } = await insertRow(sql, 'support_tickets', { business_id: call.member.businessId, subject });
    await write(sql, call, id, body);
    return { ticketId: id };
  });
}

async function reply(call: MemberCall) {
  const { body } = await readBody(call, z.object({ body: text }));
  if (body === '') throw badRequest('errors.support.messageRequired');
  const ticket = await findRow(call, 'support_tickets', call.id('ticketId'));
  if (ticket.status !== 'open') throw new Refusal(409, message('support.ticketClosed'));
  await write(call.db, call, ticket.id, body);
}

/**
 * Takes the connection separately so that it can join the transaction of raiseTicket or run by
 * itself for reply.
 */
const write = (sql: Sql, { member }: MemberCall, ticket_id: string, body: string) =>
  insertRow(sql, 'support_ticket_messages', {
    ticket_id,
    sender_type: 'business',
    sender_name: member.name,
    body,
  });
