/*
 * Keeps a business's list of subcontractors and books them on jobs. Adding and changing share
 * readForm, which checks the form and turns it into column names. Retiring only clears is_active,
 * so the row stays for existing bookings to refer to, and bookSubcontractor checks that flag
 * before it adds a booking.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { insertRow, updateRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, removeFromJob } from './job';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';

export const subcontractorRoutes: Route[] = [
  ['POST', '/subcontractors', 'team:manage', addSubcontractor],
  ['PATCH', '/subcontractors/:subcontractorId', 'team:manage', changeSubcontractor],
  ['DELETE', '/subcontractors/:subcontractorId', 'team:manage', retireSubcontractor],
  ['POST', '/jobs/:jobId/subcontractors', 'team:manage', bookSubcontractor],
  ['DELETE', '/jobs/:jobId/subcontractors/:bookingId', 'team:manage', cancelBooking],
];

/**
 * Missing, empty and blank input all become null, so no column ends up holding an empty string.
 */
const text = z
  .string()
  .optional()
  .transform((typed) => typed?.trim() || null);
/**
 * Rates arrive as text: "12.50" becomes 12.5, while "-5", ".5" and an empty string are refused. A
 * rate left out stays undefined.
 */
const rate = z
  .string()
  .regex(/^\d+(\.\d+)?$/)
  .transform(Number)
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

async function readForm(call: MemberCall) {
  const form = await readBody(call, subcontractorForm);
  // The schema has trimmed the name already, so one made of spaces is caught here too.
  if (form.name === '') throw badRequest('errors.common.nameRequired');
  // Checked here rather than in the schema because a blank email, by now null, is allowed, and so
  // that the refusal has its own message.
  if (form.email && !z.email().safeParse(form.email).success) throw badRequest('errors.validation.email');
  return {
    name: form.name,
    company_name: form.companyName,
    trade: form.trade,
    email: form.email,
    phone: form.phone,
    hourly_rate: form.hourlyRate,
    day_rate: form.dayRate,
    insurance_expires_on: form.insuranceExpiresOn,
    notes: form.notes,
  };
}

async function addSubcontractor(call: MemberCall) {
  const form = await readForm(call);
  const { id } = await insertRow(call.db, 'subcontractors', { business_id: call.member.businessId, ...form });
  return { id };
}

/** The body is the whole form: what it leaves out is cleared. */
async function changeSubcontractor(call: MemberCall) {
  const { id } = await findRow(call, 'subcontractors', call.id('subcontractorId'));
  // The row is looked up before the form is read, so an unknown subcontractor is refused before
  // any fault in the form.
  await updateRow(call.db, 'subcontractors', id, await readForm(call));
}

/** Nobody can book them any more; what they are booked for already stands. */
async function retireSubcontractor(call: MemberCall) {
  const { id } = await findRow(call, 'subcontractors', call.id('subcontractorId'));
  await updateRow(call.db, 'subcontractors', id, { is_active: false });
}

const booking = z.object({
  subcontractorId: z.string(),
  agreedCost: z.number().nonnegative(),
  notes: text,
});

async function bookSubcontractor(call: MemberCall) {
  const { subcontractorId, agreedCost, notes } = await readBody(call, booking);
  const job = await findJob(call);
  const { id, is_active } = await findRow(call, 'subcontractors', subcontractorId);
  // A retired subcontractor still has a row, so findRow alone would let the booking through.
  if (!is_active) throw new Refusal(404, message('mobile.gone.subcontractor'));
  await insertRow(call.db, 'job_subcontractors', {
    job_id: job.id,
    subcontractor_id: id,
    agreed_cost: agreedCost,
    notes,
  });
}

async function cancelBooking(call: MemberCall) {
  await removeFromJob(call, 'job_subcontractors', 'bookingId');
}
