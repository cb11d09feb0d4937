import { z } from 'zod';
import { message } from '@/i18n';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob } from './job';
import { badRequest, Refusal } from './refusal';

export const checklistRoutes: Route[] = [
  ['POST', '/jobs/:jobId/checklists', 'jobs:write', attachChecklist],
  ['DELETE', '/jobs/:jobId/checklists/:checklistId', 'jobs:write', detachChecklist],
];

/** A question as somebody wrote it, without an answer. */
export const question = z.strictObject({
  id: z.string().min(1),
  label: z.string(),
  type: z.enum(['checkbox', 'input', 'textarea', 'yesno', 'select']),
  inputLabel: z.string().optional(),
  options: z.array(z.string()).optional(),
});

/** Either one of the business's templates, or a list that was written on the spot. */
const attachment = z.object({
  templateId: z.uuid().optional(),
  name: z.string().trim().optional(),
  items: z.array(question).optional(),
});

async function attachChecklist(call: MemberCall) {
  const { templateId, name, items } = await readBody(call, attachment);
  const { businessId } = call.member;
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    if (templateId) {
      const copied = await sql.query(
        `insert into job_checklists (business_id, job_id, name, items)
         select business_id, $2, name, items from checklist_templates where id = $1 and business_id = $3
         returning id`,
        [templateId, job.id, businessId],
      );
      if (copied.length === 0) throw checklistGone();
      return undefined;
    }
    if (!items) throw badRequest('errors.jobs.chooseChecklist');
    if (!name) throw badRequest('errors.common.nameRequired');
    if (items.length === 0) throw badRequest('errors.checklists.itemRequired');
    // Kept for the business's next jobs, too.
    await sql.query(
      `with template as (insert into checklist_templates (business_id, name, items) values ($1, $3, $4))
       insert into job_checklists (business_id, job_id, name, items) values ($1, $2, $3, $4)`,
      [businessId, job.id, name, JSON.stringify(items)],
    );
    return undefined;
  });
}

async function detachChecklist(call: MemberCall) {
  const job = await findJob(call);
  const gone = await call.db.query(`delete from job_checklists where id = $1 and job_id = $2 returning id`, [
    call.id('checklistId'),
    job.id,
  ]);
  if (gone.length === 0) throw checklistGone();
  return undefined;
}

const checklistGone = () => new Refusal(404, message('errors.jobs.checklistGone'));
