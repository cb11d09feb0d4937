// @vitest-environment node
import { useQuery } from '@tanstack/react-query';
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const { drainNow, outboxSnapshot, performOrQueue, setOutboxInvalidator, useUnsentWrites } = await import('.');
const { readJson } = await import('../file-store');
const { useSession } = await import('../session');

test('an answer lies over what is read until a read that began after it was sent', async () => {
  const {
    id: businessId,
    members: [member],
    jobs: [job],
  } = await createBusiness(sandbox);
  const { id: checklistId } = await insertRow(sandbox.db, 'job_checklists', {
    business_id: businessId,
    job_id: job.id,
    name: 'Arrival',
    items: [{ id: 'gas', type: 'checkbox' }],
  });
  const { client, run } = await signIn(member);
  // When it is read is for this test to say.
  setOutboxInvalidator(() => undefined);
  const queryKey = ['job-checklists', job.id] as const;
  const read = vi.fn(async () => 'as it was');
  const page = run(() => ({
    membership: useSession().membership,
    list: useQuery({ queryKey, queryFn: read }).data,
    ticked: useUnsentWrites('checklist-item', job.id).map(({ itemId }) => itemId),
  }));
  await vi.waitFor(() =>
    expect(page.current).toMatchObject({ list: 'as it was', membership: { businessId } }),
  );

  await sandbox.faults.add({ path: '/rest/v1/job_checklists', answer: 'unreachable', times: 2 });
  const written = await performOrQueue({
    kind: 'checklist-item',
    jobId: job.id,
    payload: { businessId, checklistId, itemId: 'gas', patch: { checked: true } },
    labelKey: 'mobile.queueLabel.checklistAnswer',
  });
  expect(written).toEqual({ queued: true });
  await client.invalidateQueries({ queryKey });
  expect(page.current.ticked).toEqual(['gas']);

  // This read begins too early to know of it.
  const early = Promise.withResolvers<string>();
  read.mockReturnValueOnce(early.promise);
  void client.invalidateQueries({ queryKey });
  await vi.waitFor(() => expect(outboxSnapshot()).toMatchObject([{ status: 'queued', attempts: 1 }]));
  // A pass that is just ending leaves the next attempt to the next one.
  await vi.waitFor(async () => {
    await drainNow();
    expect(outboxSnapshot()).toEqual([]);
  });
  early.resolve('too early');
  await vi.waitFor(() => expect(page.current.list).toBe('too early'));
  expect(page.current.ticked).toEqual(['gas']);

  // Another run of the app starts with what the last one has read.
  await vi.waitFor(async () => expect(await readJson('sent-writes')).toMatchObject([{ jobId: job.id }]));
  const next = await signIn(member);
  next.client.setQueryData(queryKey, 'too early', { updatedAt: Date.now() });
  const later = next.run(() => useUnsentWrites('checklist-item', job.id).length);
  await vi.waitFor(() => expect(later.current).toBe(1));

  await client.invalidateQueries({ queryKey });
  await vi.waitFor(() => expect(page.current.ticked).toEqual([]));
});
