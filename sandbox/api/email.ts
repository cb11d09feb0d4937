import { z } from 'zod';
import { message } from '@/i18n';
import { normaliseSubject } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import type { Sql } from '../database';
import { insertRow } from '../rows';
import { findCustomer, findPlace } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { crewOf, insertJobs, readSlot, siteOf } from './jobs';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';

export const emailRoutes: Route[] = [
  ['POST', '/email', 'customers:write', sendEmail],
  ['PATCH', '/email/:emailId', 'customers:write', changeEmail],
  ['POST', '/email/:emailId/job', 'jobs:write', makeJob],
];

const findEmail = (call: MemberCall, id = call.id('emailId'), sql?: Sql) =>
  findRow(call, 'email_messages', id, sql);

const change = z.object({
  read: z.literal(true).optional(),
  starred: z.boolean().optional(),
  deleted: z.boolean().optional(),
  customerId: z.uuid().optional(),
});

async function changeEmail(call: MemberCall) {
  const body = await readBody(call, change);
  if (Object.keys(body).length !== 1) throw badRequest('errors.mobileApi.nothingToChange');
  const { id } = await findEmail(call);
  if (body.customerId) await findCustomer(call, body.customerId);
  await call.db.query(
    `update email_messages set
       read_at = case when $2::boolean then coalesce(read_at, now()) else read_at end,
       starred_at = case when $3::boolean is null then starred_at when $3 then now() end,
       deleted_at = case when $4::boolean is null then deleted_at when $4 then now() end,
       customer_id = coalesce($5, customer_id)
     where id = $1`,
    [id, body.read, body.starred, body.deleted, body.customerId],
  );
}

const newEmail = z.object({
  mode: z.enum(['reply', 'compose']),
  messageId: z.uuid().optional(),
  customerId: z.uuid().optional(),
  teamMemberId: z.uuid().optional(),
  subject: z.string().trim().optional(),
  body: z.string().trim(),
});

/** Keeps the e-mail with the others of the business; nothing leaves this machine. */
async function sendEmail(call: MemberCall) {
  const form = await readBody(call, newEmail);
  if (form.body === '') throw badRequest('errors.email.writeSomething');
  const { to, subject, customerId } = await (form.mode === 'reply' ? answerTo : addressOf)(call, form);
  await call.db.query(
    `insert into email_messages
       (business_id, customer_id, direction, from_address, from_name, to_address, subject, body, received_at, read_at)
     select $1, $2, 'outbound', coalesce(
       (select to_address from email_messages
        where business_id = $1 and direction = 'inbound' and to_address is not null
        order by received_at desc limit 1),
       'office@' || $1 || '.example'
     ), $3, $4, $5, $6, now(), now()`,
    [call.member.businessId, customerId, call.member.name, to, subject, form.body],
  );
}

type Letter = z.infer<typeof newEmail>;

async function answerTo(call: MemberCall, { messageId }: Letter) {
  const email = await findEmail(call, messageId);
  const to = email.direction === 'inbound' ? email.from_address : email.to_address;
  if (!to) throw badRequest('errors.email.noReplyAddress');
  return { to, subject: `Re: ${normaliseSubject(email.subject)}`, customerId: email.customer_id };
}

async function addressOf(call: MemberCall, { subject, customerId, teamMemberId }: Letter) {
  if (!subject) throw badRequest('errors.email.writeSomething');
  if (customerId) {
    const { email } = await findCustomer(call, customerId);
    if (!email) throw badRequest('errors.email.customerHasNoEmail');
    return { to: email, subject, customerId };
  }
  if (!teamMemberId) throw badRequest('errors.email.chooseRecipient');
  const [colleague] = await call.db.query<{ email: string | null }>(
    `select email from team_members where id = $1 and business_id = $2`,
    [teamMemberId, call.member.businessId],
  );
  if (!colleague) throw new Refusal(404, message('errors.email.memberNotOnBusiness'));
  if (!colleague.email) throw badRequest('errors.email.memberHasNoEmail');
  return { to: colleague.email, subject, customerId: null };
}

const text = z.string().trim();

const jobForm = z.object({
  customerMode: z.enum(['existing', 'new']),
  customerId: z.uuid().optional(),
  newFullName: text,
  newEmail: text,
  newPhone: text,
  line1: text,
  city: text,
  postalCode: text,
  title: text,
  description: z.string(),
  scheduledStart: z.string().optional(),
  notifyCustomer: z.boolean(),
});

type JobForm = z.infer<typeof jobForm>;

function makeJob(call: MemberCall) {
  return call.db.transaction(async (sql) => {
    const form = await readBody(call, jobForm);
    const email = await findEmail(call, undefined, sql);
    if (email.job_id) return { jobId: email.job_id, alreadyConverted: true };
    if (form.title === '') throw badRequest('errors.email.jobNeedsTitle');

    const customerId = await (form.customerMode === 'new' ? addCustomer : chosenCustomer)(call, sql, form);
    const { businessId } = call.member;
    const { title, description, scheduledStart, notifyCustomer } = form;
    const slot = readSlot({ scheduledStartLocal: scheduledStart }, await zoneOf(sql, businessId));
    const [jobId] = await insertJobs(
      sql,
      businessId,
      {
        title,
        description,
        customerId,
        propertyId: await siteOf(sql, customerId, null),
        assignees: await crewOf(call, sql),
      },
      [slot],
    );
    await sql.query(
      `update email_messages set job_id = $2, customer_id = coalesce(customer_id, $3) where id = $1`,
      [email.id, jobId, customerId],
    );
    if (slot.start && notifyCustomer) {
      await sql.query(
        `insert into service.job_messages (job_id, kind, email)
         select $1, 'appointment', email from customers where id = $2 and email is not null`,
        [jobId, customerId],
      );
    }
    return { jobId, alreadyConverted: false };
  });
}

async function chosenCustomer(call: MemberCall, sql: Sql, { customerId }: JobForm): Promise<string> {
  if (!customerId) throw badRequest('errors.email.chooseJobCustomer');
  return (await findCustomer(call, customerId, sql)).id;
}

async function addCustomer({ member }: MemberCall, sql: Sql, form: JobForm): Promise<string> {
  if (!roleHasPermission(member.permissions, 'customers:write')) {
    throw new Refusal(403, message('errors.email.cannotAddCustomers'));
  }
  if (form.newFullName === '') throw badRequest('errors.email.nameTheNewCustomer');
  const customer = await insertRow(sql, 'customers', {
    business_id: member.businessId,
    full_name: form.newFullName,
    email: form.newEmail || null,
    phone: form.newPhone || null,
  });
  if (form.line1 !== '') {
    const address = { line1: form.line1, city: form.city, postalCode: form.postalCode };
    const place = await findPlace(sql, member.businessId, address);
    await insertRow(sql, 'properties', {
      customer_id: customer.id,
      is_primary: true,
      address: { ...address, ...place },
    });
  }
  return customer.id;
}
