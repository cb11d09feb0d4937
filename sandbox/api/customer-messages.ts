import { z } from 'zod';
import { findCustomer } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { badRequest } from './refusal';

export const customerMessageRoutes: Route[] = [
  ['GET', '/customers/:customerId/messages', 'member', readThread],
  ['POST', '/customers/:customerId/messages', 'customers:write', addReply],
];

async function readThread(call: MemberCall) {
  const customerId = await findCustomer(call);
  const messages = await call.db.query(
    `select id, sender, sender_name as "senderName", channel, body, created_at as "createdAt"
     from service.customer_messages where customer_id = $1 order by created_at, id`,
    [customerId],
  );
  return { messages, replyOptions: await findReplyOptions(call, customerId) };
}

interface Reach {
  phone: string | null;
  email: string | null;
  has_texts: boolean;
  sends_from: string | null;
  replies_go_nowhere: boolean;
}

async function findReplyOptions({ db }: MemberCall, customerId: string) {
  const [reach] = await db.query<Reach>(
    `select phone, email, text_senders.business_id is not null as has_texts, sends_from,
       coalesce(replies_go_nowhere, false) as replies_go_nowhere
     from customers left join service.text_senders using (business_id) where id = $1`,
    [customerId],
  );
  const hasTexts = reach?.has_texts ?? false;
  return {
    sms: hasTexts && Boolean(reach?.phone),
    email: Boolean(reach?.email),
    smsSendsFrom: reach?.sends_from ?? null,
    smsRepliesGoNowhere: reach?.replies_go_nowhere ?? false,
    smsBlockedByMissingPhone: hasTexts && !reach?.phone,
  };
}

const reply = z.object({ body: z.string().trim(), channel: z.enum(['portal', 'sms', 'email']) });

async function addReply(call: MemberCall) {
  const { body, channel } = await readBody(call, reply);
  const customerId = await findCustomer(call);
  if (body === '') throw badRequest('errors.customers.typeAMessage');
  const options = await findReplyOptions(call, customerId);
  if (channel === 'sms' && !options.sms) throw badRequest('errors.customers.noPhoneNumber');
  if (channel === 'email' && !options.email) throw badRequest('errors.customers.noEmailAddress');
  await call.db.query(
    `insert into service.customer_messages (customer_id, sender, sender_name, channel, body)
     values ($1, 'business', $2, $3, $4)`,
    [customerId, call.member.name, channel, body],
  );
  return undefined;
}
