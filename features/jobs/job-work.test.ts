// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import type { PermissionKey } from '@/rules/permissions';
import type { Fault } from '@/sandbox/faults';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const { useAddJobNote, useDeleteJobNote, useJobNotes } = await import('./notes/job-notes');
const { useChangeStage } = await import('./stages/stage-change');
const { useJobDetail } = await import('./job-detail');
const { useAddJobPhotos } = await import('./photos/photos');
const { clearOutbox, outboxSnapshot, retryItem } = await import('@/data/outbox');
const { useSession } = await import('@/data/session');

async function openJob(role: { permissions?: PermissionKey[] } = {}) {
  const business = await createBusiness(sandbox, { members: [{ name: 'Tom Reed', ...role }], jobs: [{}] });
  const [member] = business.members;
  const [{ id }] = business.jobs;
  const { run } = await signIn(member);
  const job = run(() => ({
    member: useSession().membership,
    detail: useJobDetail(id).data,
    stage: useChangeStage(id),
    notes: useJobNotes(id).data,
    addNote: useAddJobNote(id),
    deleteNote: useDeleteJobNote(id),
    photos: useAddJobPhotos(id),
  }));
  // The page opens only to a member who is in.
  await vi.waitFor(() => expect(job.current.member).not.toBeNull());
  await vi.waitFor(() => expect(job.current.notes).toEqual([]));
  await vi.waitFor(() => expect(job.current.detail?.workflowStageKey).toBe('scheduled'));
  return { id, business_id: business.id, member, job, run };
}

const storedStage = async (id: string) => {
  const [job] = await sandbox.db.query<{ workflow_stage_key: string }>('select * from jobs where id = $1', [
    id,
  ]);
  return job?.workflow_stage_key;
};

/** The signal is back, and nobody waits for the next attempt to fall due. */
async function sendWaiting(...remaining: Fault[]) {
  await sandbox.faults.clear();
  for (const fault of remaining) await sandbox.faults.add(fault);
  await vi.waitFor(async () => {
    for (const { id, status } of outboxSnapshot()) if (status === 'queued') await retryItem(id);
    expect(outboxSnapshot()).toEqual([]);
  });
}

const move = (stageKey: string) => ({ stageKey, stageLabel: stageKey, fromStageKey: 'scheduled' });

test('a job that is completed in one go without a signal is completed when the signal returns', async () => {
  const { id, job } = await openJob();
  await sandbox.faults.add({ path: '/api/mobile/jobs/*/stage', answer: 'unreachable', times: 20 });
  for (const stageKey of ['travelling', 'on_site', 'completed']) {
    expect(await job.current.stage.mutateAsync(move(stageKey))).toEqual({ queued: true });
  }
  expect(outboxSnapshot().map(({ payload }) => payload)).toEqual([
    { jobId: id, stageKey: 'travelling' },
    { jobId: id, stageKey: 'on_site' },
    { jobId: id, stageKey: 'completed', expectedStageKey: 'on_site' },
  ]);
  // Who has gone too far finds the way back to the stage that the page still shows.
  expect(job.current.detail?.workflowStageKey).toBe('scheduled');
  expect(job.current.stage.stageBefore('scheduled')).toBe('completed');
  await sendWaiting();
  expect(await storedStage(id)).toBe('completed');
});

test('a job that is opened again while its last stage is on its way is completed from there', async () => {
  const { id, job, run } = await openJob();
  await sandbox.faults.add({ path: '/api/mobile/jobs/*/stage', delay: 300, times: 1 });
  const first = job.current.stage.mutateAsync(move('on_site'));
  const again = run(() => useChangeStage(id));
  await vi.waitFor(() => expect(again.current.stageBefore('scheduled')).toBe('on_site'));
  await again.current.mutateAsync(move('completed'));
  await first;
  expect(await storedStage(id)).toBe('completed');
});

test('a job whose last stage has arrived is completed before the page has read it again', async () => {
  const { id, job } = await openJob();
  await sandbox.faults.add({ path: '/api/mobile/jobs/*/stage', answer: 'unreachable', times: 20 });
  await job.current.stage.mutateAsync(move('travelling'));
  await sendWaiting({ path: '/rest/v1/jobs', method: 'GET', answer: 'unreachable', times: 100 });
  expect(job.current.detail?.workflowStageKey).toBe('scheduled');
  await job.current.stage.mutateAsync(move('completed'));
  expect(await storedStage(id)).toBe('completed');
});

test('a job that somebody else has moved meanwhile is not completed', async () => {
  const { id, job } = await openJob();
  await sandbox.db.query(`update jobs set workflow_stage_key = 'on_site' where id = $1`, [id]);
  await expect(job.current.stage.mutateAsync(move('completed'))).rejects.toMatchObject({ status: 409 });
  expect(await storedStage(id)).toBe('on_site');
  await vi.waitFor(() => expect(job.current.detail?.workflowStageKey).toBe('on_site'));

  await job.current.stage.mutateAsync(move('travelling'));
  await vi.waitFor(() => expect(job.current.detail?.workflowStageKey).toBe('travelling'));
});

const note = (text: string) => ({ text, id: crypto.randomUUID() });

test('a note shows once it is stored, and goes when it is deleted', async () => {
  const { job } = await openJob();
  await job.current.addNote.mutateAsync(note('Filter cleaned'));
  await vi.waitFor(() =>
    expect(job.current.notes).toMatchObject([{ body: 'Filter cleaned', authorName: 'Tom Reed' }]),
  );
  await job.current.deleteNote.mutateAsync(job.current.notes?.[0]?.id ?? '');
  await vi.waitFor(() => expect(job.current.notes).toEqual([]));
});

test('a note that the member may not delete stays, and they are told', async () => {
  const { id, business_id, member, job } = await openJob({ permissions: ['jobs:read'] });
  const { id: noteId } = await insertRow(sandbox.db, 'job_notes', {
    job_id: id,
    business_id,
    author_id: member.userId,
    author_name: member.name,
    body: 'Key under the mat',
  });
  await expect(job.current.deleteNote.mutateAsync(noteId)).rejects.toMatchObject({
    messageKey: 'mobile.queueStatus.notAllowed',
  });
  await vi.waitFor(() => expect(job.current.notes).toMatchObject([{ id: noteId }]));
  // Whoever is second to delete one has what they wanted.
  await sandbox.db.query('delete from job_notes where id = $1', [noteId]);
  await job.current.deleteNote.mutateAsync(noteId);
});

test('a note is done once it has arrived, also on a line too slow to show it', async () => {
  const { job } = await openJob();
  await sandbox.faults.add({ path: '/rest/v1/job_notes', method: 'GET', delay: 15_000 });
  const began = Date.now();
  await job.current.addNote.mutateAsync(note('Filter cleaned'));
  expect(Date.now() - began).toBeLessThan(10_000);
});

test('a note for a job that a colleague has deleted is refused, and the job known to be gone', async () => {
  const { id, job } = await openJob();
  await sandbox.db.query('delete from jobs where id = $1', [id]);
  await expect(job.current.addNote.mutateAsync(note('Filter cleaned'))).rejects.toMatchObject({
    messageKey: 'errors.jobs.gone',
  });
  await vi.waitFor(() => expect(job.current.detail).toBeNull());
});

test('a note that waits is listed by its beginning; one that is too long is refused', async () => {
  const { id, job } = await openJob();
  await sandbox.faults.add({ path: '/rest/v1/job_notes', method: 'POST', answer: 'unreachable', times: 20 });
  for (const length of [40, 41]) await job.current.addNote.mutateAsync(note('x'.repeat(length)));
  await expect(job.current.addNote.mutateAsync(note('x'.repeat(5001)))).rejects.toThrow();

  const previews = outboxSnapshot().map(({ labelValues }) => labelValues?.preview);
  expect(previews).toEqual(['x'.repeat(40), `${'x'.repeat(40)}…`]);
  await sendWaiting();
  expect(await sandbox.db.query('select body from job_notes where job_id = $1', [id])).toHaveLength(2);
});

test('a photo that is under way when its member signs out is not kept for their next visit', async () => {
  const { member, job } = await openJob();
  const uri = 'data:image/gif;base64,R0lGODlh';
  const adding = job.current.photos.add({ uri, name: 'a.gif', mimeType: 'image/gif' }, 'before');
  await clearOutbox(member.userId);
  await adding;
  expect(job.current.photos.refused.files).toEqual([]);
});
