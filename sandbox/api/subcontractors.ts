import { z } from 'zod';
import { message } from '@/i18n';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
import { badRequest, Refusal } from './refusal';

export const subcontractorRoutes: Route[] = [
  ['POST', '/subcontractors', 'team:manage', addSubcontractor],
  ['PATCH', '/subcontractors/:subcontractorId', 'team:manage', changeSubcontractor],
  ['DELETE', '/subcontractors/:subcontractorId', 'team:manage', retireSubcontractor],
  ['POST', '/jobs/:jobId/subcontractors', 'team:manage', bookSubcontractor],
  ['DELETE', '/jobs/:jobId/subcontractors/:bookingId', 'team:manage', cancelBooking],
];

const text = z
  .string()
  .optional()
  .transform((typed) => typed?.trim() || null);
const rate = z
  .string()
  .regex(/^\d+(\.\d+)?$/)
  .optional();

const subcontractorForm = z.object({
  name: z.string().trim(),
  companyName: text,
  trade: text,
  email: text,
  phone: text,
  hourlyRate: rate,
  dayRate: rate,
  insuranceExpiresOn: z.iso.date().optional(),
  notes: text,
});

const COLUMNS = 'name, company_name, trade, email, phone, hourly_rate, day_rate, insurance_expires_on, notes';

async function readForm(call: MemberCall) {
  const form = await readBody(call, subcontractorForm);
  if (form.name === '') throw badRequest('errors.common.nameRequired');
  if (form.email && !z.email().safeParse(form.email).success) throw badRequest('errors.validation.email');
  return [
    form.name,
    form.companyName,
    form.trade,
    form.email,
    form.phone,
    form.hourlyRate,
    form.dayRate,
    form.insuranceExpiresOn,
    form.notes,
  ];
}

async function addSubcontractor(call: MemberCall) {
  const [added] = await call.db.query<{ id: string }>(
    `insert into subcontractors (business_id, ${COLUMNS}) values ($1, $2, $3, $4, $5, $6, $7, $8, $9, $10)
     returning id`,
    [call.member.businessId, ...(await readForm(call))],
  );
  return added;
}

/** The body is the whole form: what it leaves out is cleared. */
async function changeSubcontractor(call: MemberCall) {
  const fields = await readForm(call);
  const changed = await call.db.query(
    `update subcontractors set (${COLUMNS}) = ($3, $4, $5, $6, $7, $8, $9, $10, $11)
     where id = $1 and business_id = $2 returning id`,
    [call.id('subcontractorId'), call.member.businessId, ...fields],
  );
  if (changed.length === 0) throw subcontractorGone();
  return undefined;
}

/** Nobody can book them any more; what they are booked for already stands. */
async function retireSubcontractor(call: MemberCall) {
  const retired = await call.db.query(
    `update subcontractors set is_active = false where id = $1 and business_id = $2 returning id`,
    [call.id('subcontractorId'), call.member.businessId],
  );
  if (retired.length === 0) throw subcontractorGone();
  return undefined;
}

const booking = z.object({
  subcontractorId: z.uuid(),
  agreedCost: z.number().nonnegative(),
  notes: text,
});

async function bookSubcontractor(call: MemberCall) {
  const { subcontractorId, agreedCost, notes } = await readBody(call, booking);
  const job = await findJob(call);
  const booked = await call.db.query(
    `insert into job_subcontractors (job_id, subcontractor_id, agreed_cost, notes)
     select $1, id, $3, $4 from subcontractors where id = $2 and business_id = $5 and is_active returning id`,
    [job.id, subcontractorId, agreedCost, notes, call.member.businessId],
  );
  if (booked.length === 0) throw subcontractorGone();
  return undefined;
}

async function cancelBooking(call: MemberCall) {
  const job = await findJob(call);
  await call.db.query(`delete from job_subcontractors where id = $1 and job_id = $2`, [
    call.id('bookingId'),
    job.id,
  ]);
  return undefined;
}

const subcontractorGone = () => new Refusal(404, message('mobile.gone.subcontractor'));
