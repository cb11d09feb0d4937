import { insertRow } from './rows';
import { createBusiness, type TestSandbox } from './testing';

/** Something to tick on the job's checklist. */
export const FLUE = 'Flue looked at from outside';

/** Two colleagues and the job of their day, for flows in which a phone sees all kinds of work. */
export async function createDay(sandbox: TestSandbox) {
  const {
    id: business_id,
    members: [tom, anna],
    jobs: [job],
  } = await createBusiness(sandbox, { members: [{ name: 'Tom Reed' }, { name: 'Anna Bell' }] });
  await insertRow(sandbox.db, 'job_checklists', {
    business_id,
    job_id: job.id,
    name: 'Boiler service',
    items: [{ id: 'flue', type: 'checkbox', label: FLUE }],
  });

  /** What the office has of the job. */
  async function arrived() {
    const [facts] = await sandbox.db.query(
      `select workflow_stage_key as stage, items->0->'checked' as flue, technician_signature_name as signed,
         (select count(*)::int from job_photos where job_id = jobs.id) as photos,
         (select json_agg(author_name || ': ' || body order by written.created_at)
          from job_notes written where job_id = jobs.id) as notes,
         (select json_agg(full_name || case when clock_out is null then ' works' else ' worked' end order by clock_in)
          from time_entries join team_members member on member.id = team_member_id where job_id = jobs.id) as hours
       from jobs join job_checklists on job_id = jobs.id where jobs.id = $1`,
      [job.id],
    );
    return facts;
  }
  return { tom, anna, arrived };
}

/** A day of Tom's without a signal, during which Anna had his phone. */
export const WHOLE_DAY = {
  stage: 'completed',
  flue: true,
  signed: 'Tom Reed',
  photos: 1,
  notes: ['Anna Bell: I take over from Tom.', 'Tom Reed: The pump is loud.', 'Tom Reed: Bearing replaced.'],
  hours: ['Tom Reed worked', 'Anna Bell worked'],
};
