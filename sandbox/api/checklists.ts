/*
 * Attaches checklists to jobs and takes them off again. A list comes either from a stored template
 * or from the request itself, in which case it becomes a template first; both ways end in the same
 * row on the job.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import { insertRow } from '../rows';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, removeFromJob } from './job';
import { findRow } from './own-row';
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
  // A templateId wins: name and items sent along with it are not looked at.
  const { templateId, ...written } = await readBody(call, attachment);
  const inBusiness = { business_id: call.member.businessId };
  return call.db.transaction(async (sql) => {
    // The job is looked up before a new template is written, and all of it shares one transaction,
    // so a failure further on leaves no stray template.
    const job = await findJob(call, sql);
    // What was written on the spot is kept for the business's next jobs, too.
    const { name, items } = templateId
      ? await findRow(call, 'checklist_templates', templateId, sql)
      : await insertRow(sql, 'checklist_templates', { ...inBusiness, ...readList(written) });
    // Name and items are copied and no template id is stored, so the job's list stands on its own.
    await insertRow(sql, 'job_checklists', { ...inBusiness, job_id: job.id, name, items });
  });
}

/**
 * The order decides the message: with neither template nor items nothing was chosen, which is told
 * before a missing name. A name of blanks is trimmed to nothing and counts as missing.
 */
function readList({ name, items }: z.infer<typeof attachment>) {
  if (!items) throw badRequest('errors.jobs.chooseChecklist');
  if (!name) throw badRequest('errors.common.nameRequired');
  if (items.length === 0) throw badRequest('errors.checklists.itemRequired');
  return { name, items };
}

async function detachChecklist(call: MemberCall) {
  const gone = await removeFromJob(call, 'job_checklists', 'checklistId');
  if (!gone) throw new Refusal(404, message('errors.jobs.checklistGone'));
}
