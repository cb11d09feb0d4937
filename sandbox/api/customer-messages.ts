/*
 * Shows the messages exchanged with a customer and adds replies from the business. Reading also
 * tells the app which channels a reply can take, and addReply works out the same options again
 * before it stores anything, so both follow one set of rules.
 */
import { z } from 'zod';
import type { Row } from '../rows';
import { findCustomer } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest } from './refusal';
import { settingsOf } from './settings';

export const customerMessageRoutes: Route[] = [
  ['GET', '/customers/:customerId/messages', 'customers:read', readThread],
  ['POST', '/customers/:customerId/messages', 'customers:write', addReply],
];

async function readThread(call: MemberCall) {
  const customer = await findCustomer(call);
  const messages = await call.db.query(
    `select id, sender, sender_name as "senderName", channel, body, created_at as "createdAt"
     from service.customer_messages where customer_id = $1 order by created_at, id`,
    [customer.id],
  );
  return { messages, replyOptions: await findReplyOptions(call, customer) };
}

/**
 * A reply by text needs both a sender on the business's side and a phone number of the customer.
 * With a sender but no phone, sms is false and smsBlockedByMissingPhone true; without a sender
 * both are false, as a phone number would not help.
 */
async function findReplyOptions({ db }: MemberCall, { business_id, phone, email }: Row<'customers'>) {
  const { texts_come_from, text_replies_go_nowhere } = await settingsOf(db, business_id);
  const hasTexts = texts_come_from !== null;
  return {
    sms: hasTexts && Boolean(phone),
    email: Boolean(email),
    smsSendsFrom: texts_come_from,
    smsRepliesGoNowhere: text_replies_go_nowhere,
    smsBlockedByMissingPhone: hasTexts && !phone,
  };
}

const reply = z.object({ body: z.string().trim(), channel: z.enum(['portal', 'sms', 'email']) });

async function addReply(call: MemberCall) {
  const { body, channel } = await readBody(call, reply);
  const customer = await findCustomer(call);
  if (body === '') throw badRequest('errors.customers.typeAMessage');
  // The options are read afresh, since phone, email or settings may have changed after the thread
  // was loaded. The portal needs neither and has no check.
  const options = await findReplyOptions(call, customer);
  if (channel === 'sms' && !options.sms) throw badRequest('errors.customers.noPhoneNumber');
  if (channel === 'email' && !options.email) throw badRequest('errors.customers.noEmailAddress');
  // The member's name is stored with the message itself, so the thread can be read without looking
  // up the team.
  await call.db.query(
    `insert into service.customer_messages (customer_id, sender, sender_name, channel, body)
     values ($1, 'business', $2, $3, $4)`,
    [customer.id, call.member.name, channel, body],
  );
}
