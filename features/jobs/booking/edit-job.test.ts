// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import type { Row } from '@/sandbox/rows';
import { createBusiness, type TestMember } from '@/sandbox/testing';

// The phone is far from every business here.
vi.stubEnv('TZ', 'Pacific/Auckland');

const { sandbox, signIn } = await startApp();
const { useAssignableMembers, useChangeAssignees } = await import('../assignable-members');
const { useJobDetail, useUpdateJob } = await import('../job-detail');
const { fieldsOf, toJobForm } = await import('./job-fields');

async function openJob(member: TestMember, { id }: Row<'jobs'>) {
  const { run } = await signIn(member);
  const hooks = run(() => ({
    job: useJobDetail(id),
    update: useUpdateJob(id),
    members: useAssignableMembers(),
    assign: useChangeAssignees(id),
  }));
  const job = await vi.waitFor(() => {
    if (!hooks.current.job.data || !hooks.current.members.data) throw new Error('still reading');
    return hooks.current.job.data;
  });
  return { hooks, job };
}

async function stored({ id }: Row<'jobs'>) {
  const [job] = await sandbox.db.query<Row<'jobs'>>('select * from jobs where id = $1', [id]);
  return job;
}

test.each<[string, string, string | null, string | null, string?]>([
  ['elsewhere', 'America/New_York', '2027-01-12T02:45:00', '2027-01-12T04:15:00'],
  ['over the hour that spring skips', 'Europe/Berlin', '2027-03-27T22:00:00', '2027-03-28T02:00:00'],
  ['over the hour that autumn repeats', 'Europe/Berlin', '2027-10-30T20:00:00', '2027-10-31T03:00:00'],
  ['without an end', 'Asia/Kolkata', '2027-06-01T03:30:00', null, '2027-06-01T04:30:00'],
  ['ending before it starts', 'UTC', '2027-06-01T09:00:00', '2027-06-01T08:00:00', '2027-06-01T10:00:00'],
  ['on no day', 'Europe/London', null, null],
])('a job that is saved unchanged keeps its hours: %s', async (_case, zone, start, end, endsAt) => {
  const utc = (time: string | null) => time && `${time}+00:00`;
  const { members, jobs } = await createBusiness(sandbox, {
    business: { timezone: zone },
    jobs: [{ scheduled_start: utc(start), scheduled_end: utc(end), description: 'Mind the dog' }],
  });
  const before = await stored(jobs[0]);
  const { hooks, job } = await openJob(members[0], jobs[0]);
  await hooks.current.update.mutateAsync(toJobForm(fieldsOf(job, zone), job.assignedIds, zone));
  expect(await stored(jobs[0])).toEqual({
    ...before,
    scheduled_end: utc(endsAt ?? end),
    is_arrival_window: false,
  });
});

test('a job moved over a clock change keeps its hour; without a start it leaves the schedule', async () => {
  const zone = 'Europe/Berlin';
  const { members, jobs } = await createBusiness(sandbox, {
    business: { timezone: zone },
    jobs: [{ scheduled_start: '2027-03-25T08:00:00Z', scheduled_end: '2027-03-25T09:30:00Z' }],
  });
  const { hooks, job } = await openJob(members[0], jobs[0]);
  const fields = fieldsOf(job, zone);
  const save = (changes: object) =>
    hooks.current.update.mutateAsync(toJobForm({ ...fields, ...changes }, job.assignedIds, zone));

  await save({ title: ' Boiler swap ', slot: { ...fields.slot, day: '2027-04-01' }, isArrivalWindow: true });
  expect(await stored(jobs[0])).toMatchObject({
    title: 'Boiler swap',
    scheduled_start: '2027-04-01T07:00:00+00:00',
    scheduled_end: '2027-04-01T08:30:00+00:00',
    is_arrival_window: true,
  });
  await save({ slot: { ...fields.slot, minutes: null } });
  expect(await stored(jobs[0])).toMatchObject({ scheduled_start: null, scheduled_end: null });
});

test('whoever hands out the work hears of clashes, and a former colleague stays on the job', async () => {
  const at = { scheduled_start: '2027-01-11T09:00:00Z' };
  const { members, jobs } = await createBusiness(sandbox, {
    members: [{ role: 'owner' }, { name: 'Tom Reed' }, { name: 'Old Hand' }],
    jobs: [at, { ...at, title: 'Gas check' }],
  });
  const [owner, tom, left] = members;
  await sandbox.db.query('update team_members set is_active = false where id = $1', [left.id]);
  const { hooks } = await openJob(owner, jobs[0]);
  const { members: offered, assign } = hooks.current;
  expect(offered.data?.map(({ fullName }) => fullName)).toEqual(['Anna Bell', 'Tom Reed']);

  const { warning } = await assign.mutateAsync([left.id, tom.id]);
  expect(warning).toContain('Gas check');
  await vi.waitFor(() => expect(hooks.current.job.data?.assignedIds).toEqual([left.id, tom.id]));
  expect(await assign.mutateAsync([])).toEqual({ warning: null });
  expect(await stored(jobs[0])).toMatchObject({ assigned_team_member_ids: [] });
});

test('a technician who changes a job leaves the people on it alone', async () => {
  const { members, jobs } = await createBusiness(sandbox, { members: [{}, {}] });
  const [tom, priya] = members;
  const { hooks, job } = await openJob(tom, jobs[0]);
  await sandbox.db.query('update jobs set assigned_team_member_ids = $2 where id = $1', [job.id, [priya.id]]);
  await expect(hooks.current.assign.mutateAsync([tom.id])).rejects.toMatchObject({ status: 403 });
  await hooks.current.update.mutateAsync(toJobForm(fieldsOf(job, 'UTC'), job.assignedIds, 'UTC'));
  await vi.waitFor(() => expect(hooks.current.job.data?.assignedIds).toEqual([priya.id]));
});
