/*
 * Turns a customer's report about equipment into a job. The report is read together with its
 * equipment and the business's language, the job is inserted from both, and the report then gets
 * the job's id. That id is also the mark of a converted report. All of it runs in one transaction,
 * so a failure leaves neither a job without its report nor a marked report without a job.
 */
import { z } from 'zod';
import { message } from '@/i18n';
import type { Sql } from '../database';
import { textsIn } from '../texts';
import { type MemberCall, type Route, readBody } from './frame';
import { zoneOf } from './job';
import { crewOf, insertJobs, readSlot } from './jobs';
import { Refusal } from './refusal';

export const requestRoutes: Route[] = [
  ['POST', '/issue-reports/:reportId/convert', 'jobs:write', convertReport],
];

const plan = z.object({
  scheduledStartLocal: z.string().optional(),
  assignedTeamMemberIds: z.array(z.uuid()),
});

interface Report {
  id: string;
  job_id: string | null;
  description: string | null;
  reporter_name: string | null;
  equipment: string | null;
  customer_id: string | null;
  property_id: string | null;
  language: string | null;
}

async function convertReport(call: MemberCall) {
  const wanted = await readBody(call, plan);
  const { businessId } = call.member;
  return call.db.transaction(async (sql) => {
    const report = await findReport(call, sql);
    // A repeated call gets the job that is there already; the time and crew it sent are ignored.
    if (report.job_id) return { jobId: report.job_id, alreadyConverted: true };
    // The title is stored with the job, so it is written in the business's language, not the
    // caller's.
    const t = textsIn(report.language);
    // One slot goes in, so the first id is the job's.
    const [jobId] = await insertJobs(
      sql,
      businessId,
      {
        title: report.equipment
          ? t('mobile.requests.problemWith', { name: report.equipment })
          : t('mobile.requests.equipmentProblem'),
        description: [report.description, report.reporter_name].filter(Boolean).join('\n'),
        customerId: report.customer_id,
        propertyId: report.property_id,
        assignees: await crewOf(call, sql, wanted.assignedTeamMemberIds),
      },
      [readSlot(wanted, await zoneOf(sql, businessId))],
    );
    await sql.query(`update equipment_issue_reports set job_id = $2 where id = $1`, [report.id, jobId]);
    return { jobId, alreadyConverted: false };
  });
}

async function findReport(call: MemberCall, sql: Sql): Promise<Report> {
  // Equipment is joined loosely: a report without it is still found, with customer and property
  // null, and its job gets the general title.
  const [report] = await sql.query<Report>(
    `select r.id, r.job_id, r.description, r.reporter_name, e.name as equipment, e.customer_id, e.property_id,
       b.language
     from equipment_issue_reports r
     join businesses b on b.id = r.business_id
     left join customer_equipment e on e.id = r.equipment_id
     where r.id = $1 and r.business_id = $2`,
    [call.id('reportId'), call.member.businessId],
  );
  if (!report) throw new Refusal(404, message('errors.issueReports.gone'));
  return report;
}
