// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const subcontractors = await import('./subcontractors');

const loseAnswer = (path: string) => sandbox.faults.add({ path, method: 'POST', answer: 'lost' });

test('a subcontractor is added and booked once, and stays on the job when off the list', async () => {
  const { members, jobs } = await createBusiness(sandbox);
  const jobId = jobs[0].id;
  const { run } = await signIn(members[0]);
  const list = run(() => ({
    people: subcontractors.useSubcontractors().data,
    add: subcontractors.useCreateSubcontractor().mutateAsync,
    booked: subcontractors.useJobSubcontractors(jobId).data,
    book: subcontractors.useBookSubcontractor(jobId).mutateAsync,
  }));
  await vi.waitFor(() => expect(list.current.people).toEqual([]));
  const person = { name: 'Aaron Pell', trade: 'Electrician', dayRate: '45.5' };
  await loseAnswer('/api/mobile/subcontractors');
  await list.current.add(person);
  await vi.waitFor(() =>
    expect(list.current.people).toMatchObject([{ name: 'Aaron Pell', companyName: null, dayRate: 45.5 }]),
  );

  const subcontractorId = list.current.people?.[0]?.id ?? '';
  await loseAnswer('/api/mobile/jobs/*/subcontractors');
  await list.current.book({ subcontractorId, agreedCost: 450 });

  const one = run(() => ({
    read: subcontractors.useSubcontractor(subcontractorId),
    change: subcontractors.useUpdateSubcontractor(subcontractorId).mutateAsync,
    retire: subcontractors.useDeactivateSubcontractor(subcontractorId).mutateAsync,
  }));
  await one.current.change({ name: 'Aaron Pell', companyName: 'Pell Electrical' });
  await one.current.retire();
  await vi.waitFor(() => expect(list.current.people).toEqual([]));
  const changed = { companyName: 'Pell Electrical', trade: null, dayRate: null };
  await vi.waitFor(() => expect(one.current.read.data).toMatchObject(changed));
  await vi.waitFor(() =>
    expect(list.current.booked).toMatchObject([{ agreedCost: 450, subcontractor: changed }]),
  );
});

test("another business's subcontractor is none of ours", async () => {
  const ours = await createBusiness(sandbox);
  const theirs = await createBusiness(sandbox);
  const [{ id = '' } = {}] = await sandbox.db.query<{ id: string }>(
    `insert into subcontractors (business_id, name) values ($1, 'Dilys Penry') returning id`,
    [theirs.id],
  );
  const { run } = await signIn(ours.members[0]);
  const one = run(() => subcontractors.useSubcontractor(id));
  await vi.waitFor(() => expect(one.current.data).toBeNull());
});
