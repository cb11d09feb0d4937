/*
 * Attaches safety forms to jobs, takes photos and locations as answers and makes the PDF. A job
 * gets its own copy of the name and questions, and answers are written into the questions of that
 * copy, so the template stays blank. A form is reached through its job, which findJob looks up for
 * the caller. Making the PDF and giving its link are separate calls, which meet, as does the
 * removal, at the path from pdfPath.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { missingRequiredFields } from '@/rules/safety-form';
import type { Sql } from '../database';
import { insertRow } from '../rows';
import { question } from './checklists';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
import { findRow } from './own-row';
import { badRequest, Refusal } from './refusal';
import { type FormRow, makeSafetyFormPdf, type Question } from './safety-form-pdf';
import { keepFile, upload } from './uploads';

const FORM = '/jobs/:jobId/safety-forms/:formId';

export const safetyFormRoutes: Route[] = [
  ['POST', '/jobs/:jobId/safety-forms', 'jobs:write', attachForm],
  ['DELETE', FORM, 'jobs:write', detachForm],
  ['POST', `${FORM}/fields/:fieldId/photo`, 'jobs:write', answerWithPhoto],
  ['POST', `${FORM}/fields/:fieldId/location`, 'jobs:write', answerWithLocation],
  ['POST', `${FORM}/pdf`, 'jobs:write', makePdf],
  ['GET', `${FORM}/pdf`, 'jobs:read', givePdfLink],
];

const LINK_SECONDS = 3600;

/**
 * Job forms know more kinds of question than checklists do. An unknown key inside showWhen is
 * refused, not dropped.
 */
const field = question.extend({
  type: z.enum([...question.shape.type.options, 'signature', 'photo', 'gps']),
  required: z.boolean().optional(),
  showWhen: z.strictObject({ fieldId: z.string(), equals: z.string() }).optional(),
});

/** Either one of the business's templates, or a form that was written on the spot. */
const attachment = z.object({
  templateId: z.uuid().optional(),
  name: z.string().trim().optional(),
  fields: z.array(field).optional(),
});

async function attachForm(call: MemberCall) {
  const { templateId, ...written } = await readBody(call, attachment);
  const inBusiness = { business_id: call.member.businessId };
  return call.db.transaction(async (sql) => {
    // A template that is named wins: a name or questions sent along with it are ignored and not
    // checked by readForm.
    const job = await findJob(call, sql);
    // What was written on the spot is kept for the business's next jobs, too.
    const { name, fields } = templateId
      ? await findRow(call, 'safety_form_templates', templateId, sql)
      : await insertRow(sql, 'safety_form_templates', { ...inBusiness, ...readForm(written) });
    await insertRow(sql, 'job_safety_forms', { ...inBusiness, job_id: job.id, name, fields });
  });
}

function readForm({ name, fields }: z.infer<typeof attachment>) {
  // No list at all means that neither a template nor a form was sent; an empty list is a form
  // without questions and gets another message. The name is already trimmed, so one of blanks
  // counts as missing.
  if (!fields) throw badRequest('errors.jobs.chooseSafetyForm');
  if (!name) throw badRequest('errors.common.nameRequired');
  if (fields.length === 0) throw badRequest('errors.safetyForms.questionRequired');
  return { name, fields };
}

async function detachForm(call: MemberCall) {
  const form = await findForm(call);
  await call.db.query(`delete from job_safety_forms where id = $1`, [form.id]);
  // Deleting the row doesn't reach the storage, so the file has to go by itself.
  call.storage.remove('safety-form-pdfs', pdfPath(call, form.id));
}

async function answerWithPhoto(call: MemberCall) {
  const { photo } = await readBody(call, z.object({ photo: upload }));
  const job = await findJob(call);
  if (!photo) throw badRequest('errors.mobileApi.takePhotoFirst');
  return answer(call, job.id, {
    photoStoragePath: await keepFile(call, 'safety-form-photos', job, photo),
  });
}

/**
 * A phone that doesn't know the accuracy has to send null; leaving it out is refused.
 */
const fix = z.object({
  latitude: z.number().min(-90).max(90),
  longitude: z.number().min(-180).max(180),
  accuracy: z.number().nonnegative().nullable(),
});

async function answerWithLocation(call: MemberCall) {
  const { latitude, longitude, accuracy } = await readBody(call, fix);
  const job = await findJob(call);
  return answer(call, job.id, { gpsLat: latitude, gpsLng: longitude, gpsAccuracy: accuracy });
}

/** One statement, since phones write the other answers of the same list straight into the table. */
async function answer(call: MemberCall, jobId: string, given: Partial<Question>) {
  // Takes the list apart, merges the given keys into the one question and puts it together in the
  // old order. With questions a and b and an answer to b, a stays as it is and b keeps its label
  // and gains, say, gpsLat. The condition on `fields` asks for a question with this id, so an
  // unknown one changes no row.
  const answered = await call.db.query(
    `update job_safety_forms set fields = (
       select jsonb_agg(case when field->>'id' = $3 then field || $4::jsonb else field end order by place)
       from jsonb_array_elements(fields) with ordinality asked (field, place)
     )
     where id = $1 and job_id = $2 and fields @> jsonb_build_array(jsonb_build_object('id', $3::text))
     returning id`,
    [call.id('formId'), jobId, call.part('fieldId'), JSON.stringify(given)],
  );
  // Also what a form of another job gets, since the job is part of the condition.
  if (answered.length === 0) throw formGone();
}

async function makePdf(call: MemberCall) {
  await readBody(call, z.object({}));
  const form = await findForm(call);
  // Checked before anything is drawn, and the refusal names the questions that are still open.
  const missing = missingRequiredFields(form.fields);
  if (missing.length > 0) {
    const names = missing.map(({ label }) => label).join(', ');
    throw new Refusal(400, message('errors.safetyForms.answerFirst', { names }));
  }
  const bytes = await makeSafetyFormPdf(call, form);
  call.storage.put('safety-form-pdfs', pdfPath(call, form.id), { bytes, type: 'application/pdf' });
  // Comes after the file is stored, so a failed drawing leaves no date behind. Making it again
  // writes to the same path.
  await call.db.query(`update job_safety_forms set pdf_generated_at = now() where id = $1`, [form.id]);
}

async function givePdfLink(call: MemberCall) {
  const form = await findForm(call);
  const path = call.storage.link('safety-form-pdfs', pdfPath(call, form.id), LINK_SECONDS);
  // The link is completed with the address the caller used to get here. Without a link the url is
  // empty, not an error.
  return { url: path ? new URL(path, call.request.url).href : '' };
}

const pdfPath = (call: MemberCall, formId: string) => `${call.member.businessId}/${formId}.pdf`;

async function findForm(call: MemberCall, sql: Sql = call.db): Promise<FormRow> {
  const job = await findJob(call, sql);
  // The job is asked for as well, so a form's id under the wrong job gives a 404.
  const [form] = await sql.query<FormRow>(
    `select id, job_id, name, fields from job_safety_forms where id = $1 and job_id = $2`,
    [call.id('formId'), job.id],
  );
  if (!form) throw formGone();
  return form;
}

/**
 * A function and not a constant, because Refusal translates its message when it is made.
 */
const formGone = () => new Refusal(404, message('errors.jobs.safetyFormGone'));
