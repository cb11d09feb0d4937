/*
 * Books, changes, staffs and deletes jobs, and records messages to their customers. Booking and
 * changing run the form through the same helpers: titleOf cleans the title, siteOf ties the site
 * to the customer, readSlot turns wall times into moments in the business's zone, and membersAmong
 * drops people who cannot be on the job. Booking may spread one form over several visits, which
 * insertJobs writes in a single statement. Changes to hours or crew are saved first and then
 * checked by findClash, whose result is a warning and never a refusal.
 */
import { z } from 'zod';
import {
  addMinutes,
  fromDateTimeLocalValue,
  RECURRENCE_FREQUENCIES,
  recurrenceOccurrence,
  type WorkflowStage,
} from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import type { Sql } from '../database';
import { type Row, updateRow } from '../rows';
import { findCustomer } from './customers';
import { type MemberCall, type Route, readBody } from './frame';
import { findJob, zoneOf } from './job';
import { findRow } from './own-row';
import { badRequest } from './refusal';
import { settingsOf } from './settings';

export const jobRoutes: Route[] = [
  ['POST', '/jobs', 'jobs:write', bookJobs],
  ['PATCH', '/jobs/:jobId', 'jobs:write', changeJob],
  ['DELETE', '/jobs/:jobId', 'jobs:write', deleteJob],
  ['POST', '/jobs/:jobId/assignees', 'jobs:assign', changeAssignees],
  ['POST', '/jobs/:jobId/notify', 'jobs:write', sendMessage],
];

const slot = {
  scheduledStartLocal: z.string().nullish(),
  scheduledEndLocal: z.string().nullish(),
  propertyId: z.uuid().nullish(),
};

/**
 * recurrenceCount has an effect only together with a frequency and a start time.
 */
const booking = z.object({
  ...slot,
  customerId: z.uuid(),
  title: z.string(),
  description: z.string().optional(),
  recurrenceFrequency: z.enum(RECURRENCE_FREQUENCIES).optional(),
  recurrenceCount: z.number().int().min(1).max(52).optional(),
});

async function bookJobs(call: MemberCall) {
  const body = await readBody(call, booking);
  const { businessId } = call.member;
  const title = titleOf(body.title);
  return call.db.transaction(async (sql) => {
    await findCustomer(call, body.customerId, sql);
    const propertyId = await siteOf(sql, body.customerId, body.propertyId);

    const zone = await zoneOf(sql, businessId);
    const { start, end } = readSlot(body, zone);
    // Without a start there is nothing to repeat, so the frequency is dropped and a single
    // unscheduled job is made. A frequency with a count of 3 asks for occurrences 0, 1 and 2;
    // without a count it makes one.
    const frequency = start && body.recurrenceFrequency;
    const starts = frequency
      ? Array.from({ length: body.recurrenceCount ?? 1 }, (_, at) =>
          recurrenceOccurrence(start, frequency, at, zone),
        )
      : [start];
    // The length is taken once from the form and added to each visit's own start: 09:00 to 10:30
    // gives 90 minutes for every visit. Null means that no end was given, and then no visit has
    // one.
    const minutes = start && end ? (Date.parse(end) - Date.parse(start)) / 60_000 : null;

    const { description, customerId } = body;
    // No wanted ids are passed, so a member who may assign others books with an empty crew, and
    // one who may not is put on the job themself.
    const assignees = await crewOf(call, sql);
    await insertJobs(
      sql,
      businessId,
      { title, description, customerId, propertyId, assignees },
      starts.map((visit) => ({
        start: visit,
        end: visit && minutes !== null ? addMinutes(visit, minutes) : null,
      })),
    );
    return { created: starts.length };
  });
}

interface NewJob {
  title: string;
  description?: string;
  customerId: string | null;
  propertyId?: string | null;
  assignees: string[];
}

/**
 * An end comes only with a start; readSlot and bookJobs both keep to this.
 */
interface Slot {
  start: string | null;
  end: string | null;
}

/** A job for each visit, in the first stage of the business's work; gives their ids. */
export async function insertJobs(sql: Sql, businessId: string, job: NewJob, visits: Slot[]) {
  // With several trade configs the one with the lowest id counts. With none, the job gets no
  // config and falls back to the stage key 'scheduled'.
  const [trade] = await sql.query<{ id: string; workflow_stages: WorkflowStage[] | null }>(
    `select id, workflow_stages from trade_configs where business_id = $1 order by id limit 1`,
    [businessId],
  );
  const [firstStage] = inOrder(trade?.workflow_stages);
  // The ordinality counts the visits from 1, and the subquery does not see rows that this same
  // statement inserts. So after number 41 three visits become 42, 43 and 44. The two arrays are
  // built from the same visits and must stay equally long, since unnest pairs them by position.
  const jobs = await sql.query<{ id: string }>(
    `insert into jobs (business_id, number, title, description, customer_id, property_id, trade_config_id,
       workflow_stage_key, assigned_team_member_ids, scheduled_start, scheduled_end)
     select $1, (select coalesce(max(number), 0) from jobs where business_id = $1) + visit.place,
       $2, $3, $4, $5, $6, $7, $8, visit.starts_at, visit.ends_at
     from unnest($9::timestamptz[], $10::timestamptz[]) with ordinality visit (starts_at, ends_at, place)
     returning id`,
    [
      businessId,
      job.title,
      job.description,
      job.customerId,
      job.propertyId,
      trade?.id,
      firstStage?.key ?? 'scheduled',
      job.assignees,
      visits.map(({ start }) => start),
      visits.map(({ end }) => end),
    ],
  );
  return jobs.map(({ id }) => id);
}

const jobForm = z.object({
  ...slot,
  title: z.string(),
  description: z.string().optional(),
  isArrivalWindow: z.boolean(),
  assignedTeamMemberIds: z.array(z.uuid()),
});

/** The body is the whole form: what it leaves out is cleared. */
async function changeJob(call: MemberCall) {
  const body = await readBody(call, jobForm);
  const { businessId, permissions } = call.member;
  const title = titleOf(body.title);
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    // Only a changed site is checked against the customer's. A form without a site clears it,
    // unlike a booking, where siteOf would pick the customer's only one.
    const isNewSite = body.propertyId && body.propertyId !== job.property_id;
    const propertyId = isNewSite ? await siteOf(sql, job.customer_id, body.propertyId) : body.propertyId;
    const { start, end } = readSlot(body, await zoneOf(sql, businessId));
    // Without the right to assign, the ids in the form are ignored and the crew stays as it is;
    // the rest of the form is still saved.
    const assignees = roleHasPermission(permissions, 'jobs:assign')
      ? await membersAmong(sql, job, body.assignedTeamMemberIds)
      : job.assigned_team_member_ids;
    await sql.query(
      `update jobs set title = $2, description = $3, property_id = $4, scheduled_start = $5, scheduled_end = $6,
         is_arrival_window = $7, assigned_team_member_ids = $8
       where id = $1`,
      [job.id, title, body.description, propertyId, start, end, body.isArrivalWindow, assignees],
    );
    // The clash query reads the job from the table, so it has to run after the update to see the
    // new hours and crew.
    return { warning: await findClash(sql, job.id) };
  });
}

async function changeAssignees(call: MemberCall) {
  const { memberIds } = await readBody(call, z.object({ memberIds: z.array(z.uuid()) }));
  return call.db.transaction(async (sql) => {
    const job = await findJob(call, sql);
    await updateRow(sql, 'jobs', job.id, {
      assigned_team_member_ids: await membersAmong(sql, job, memberIds),
    });
    return { warning: (await findClash(sql, job.id)) ?? null };
  });
}

/** Names an assignee's other job in the same hours; a job without an end counts as an hour. */
async function findClash(sql: Sql, jobId: string): Promise<string | undefined> {
  // Both comparisons are strict, so jobs that only touch do not clash: 9 to 10 and 10 to 11 are
  // fine, while a job at 9 without an end runs to 10 and clashes with one at 9:30. A job without a
  // start never matches, because comparing with null is not true. Of several clashes only the
  // earliest is named.
  const [clash] = await sql.query<{ full_name: string; title: string }>(
    `select m.full_name, other.title
     from jobs job
     join jobs other on other.business_id = job.business_id and other.id <> job.id
       and other.assigned_team_member_ids && job.assigned_team_member_ids
       and other.scheduled_start < coalesce(job.scheduled_end, job.scheduled_start + interval '1 hour')
       and job.scheduled_start < coalesce(other.scheduled_end, other.scheduled_start + interval '1 hour')
     join team_members m on m.id = any (other.assigned_team_member_ids) and m.id = any (job.assigned_team_member_ids)
     where job.id = $1
     order by other.scheduled_start, m.full_name limit 1`,
    [jobId],
  );
  return clash && `${clash.full_name} already has “${clash.title}” at that time.`;
}

async function deleteJob(call: MemberCall) {
  // findJob comes first because the delete goes by id alone, and because the title is needed for
  // the answer once the row is gone.
  const job = await findJob(call);
  await call.db.query(`delete from jobs where id = $1`, [job.id]);
  return { title: job.title };
}

async function sendMessage(call: MemberCall) {
  const { kind } = await readBody(call, z.object({ kind: z.enum(['reminder', 'review']) }));
  const job = await findJob(call);
  // A job without a customer ends up refused below in the same way as a customer without an email.
  const customer = job.customer_id ? await findRow(call, 'customers', job.customer_id) : null;
  if (kind === 'reminder' && !job.scheduled_start) throw badRequest('errors.jobs.needsScheduledTime');
  if (kind === 'review' && !(await settingsOf(call.db, job.business_id)).review_link) {
    throw badRequest('errors.jobs.setReviewLink');
  }
  if (!customer?.email) throw badRequest('errors.customers.customerHasNoEmail');
  await call.db.query(`insert into service.job_messages (job_id, kind, email) values ($1, $2, $3)`, [
    job.id,
    kind,
    customer.email,
  ]);
}

function titleOf(typed: string): string {
  const title = typed.trim();
  if (title === '') throw badRequest('errors.mobileApi.jobNeedsTitle');
  return title;
}

/** The wanted site, which must be the customer's; without one, the only site that the customer has. */
export async function siteOf(sql: Sql, customerId: string | null, propertyId: string | null | undefined) {
  // A null customer matches no row in SQL, so such a job has no sites and any wanted one is
  // refused.
  const sites = await sql.query<{ id: string }>(`select id from properties where customer_id = $1`, [
    customerId,
  ]);
  // Only a single site is an obvious choice; with none or with two the job is left without a site.
  if (!propertyId) return sites.length === 1 ? sites[0]?.id : null;
  if (!sites.some((site) => site.id === propertyId)) throw badRequest('errors.customers.addressGone');
  return propertyId;
}

/** The hours of the form, which are wall times in the business's zone. */
export function readSlot(
  {
    scheduledStartLocal,
    scheduledEndLocal,
  }: { scheduledStartLocal?: string | null; scheduledEndLocal?: string | null },
  zone: string,
): Slot {
  // An end without a start is dropped, not refused.
  if (!scheduledStartLocal) return { start: null, end: null };
  const start = fromDateTimeLocalValue(scheduledStartLocal, zone);
  const end = scheduledEndLocal ? fromDateTimeLocalValue(scheduledEndLocal, zone) : null;
  if (!start) throw badRequest('errors.common.invalidStartTime');
  // An end equal to the start is refused too. These are strings, so the comparison relies on
  // fromDateTimeLocalValue giving both in one sortable format.
  if (end && end <= start) throw badRequest('errors.common.endAfterStart');
  return { start, end };
}

/** Whom a member puts on a new job: without the right to choose nobody but themself. */
export function crewOf({ member }: MemberCall, sql: Sql, wanted: string[] = []): Promise<string[]> {
  const mayChoose = roleHasPermission(member.permissions, 'jobs:assign');
  return membersAmong(sql, { business_id: member.businessId }, mayChoose ? wanted : [member.id]);
}

/**
 * Only the business is required, so that crewOf can ask about a job that does not exist yet.
 */
type Crew = Pick<Row<'jobs'>, 'business_id'> & Partial<Row<'jobs'>>;

/** Those of the ids, in their order, who can be on the job: who has left only stays where they were. */
async function membersAmong(sql: Sql, job: Crew, ids: string[]): Promise<string[]> {
  // Ids that do not qualify are left out silently. If A has left and C is active, asking for C and
  // A gives both on a job that already has A, but only C on a new one.
  const members = await sql.query<{ id: string }>(
    `select id from team_members where business_id = $1 and (is_active or id = any ($2))`,
    [job.business_id, job.assigned_team_member_ids ?? []],
  );
  const known = new Set(members.map((member) => member.id));
  return ids.filter((id) => known.has(id));
}

/**
 * Sorts a copy, so the caller's array keeps its order. A stage without an order counts as 0, and
 * no stages give an empty list.
 */
function inOrder(stages: WorkflowStage[] | null | undefined): WorkflowStage[] {
  return [...(stages ?? [])].sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
}
