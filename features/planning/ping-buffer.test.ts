// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { insertRow } from '@/sandbox/rows';
import { createBusiness, type TestMember } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const tasks = new Set<string>();
vi.doMock('@/platform/background-location', () => ({
  tracksInBackground: true,
  updatesRun: async (task: string) => tasks.has(task),
  startUpdates: async (task: string) => void tasks.add(task),
  stopUpdates: async (task: string) => void tasks.delete(task),
}));
vi.doMock('./tracking-permission', () => ({ hasTrackingPermission: async () => true }));
const { bufferedCount, flushBuffer, recordPositions } = await import('./ping-buffer');
const { startTracking, stopTracking, trackingTarget } = await import('./tracking');

const PINGS = '/api/mobile/location/pings';
let minute = Date.parse('2027-01-04T09:00:00Z');
const seen = (latitude: number) => {
  minute += 60_000;
  return { latitude, longitude: -0.12, at: new Date(minute).toISOString() };
};
const stored = async ({ id }: TestMember) => {
  const rows = await sandbox.db.query<{ latitude: number }>(
    `select latitude from service.location_pings where team_member_id = $1 order by at`,
    [id],
  );
  return rows.map(({ latitude }) => latitude);
};

async function share({ id }: TestMember) {
  await sandbox.db.query(`update team_members set share_location_enabled = true where id = $1`, [id]);
  await sandbox.db.query(
    `insert into service.location_consents values ($1, true) on conflict (team_member_id) do update set granted = true`,
    [id],
  );
}

async function record(member: TestMember, ...latitudes: number[]) {
  const target = await trackingTarget();
  if (!target) throw new Error(`Nothing is recorded for ${member.name}`);
  await recordPositions(latitudes.map(seen), target);
}

test('positions outlive a lost signal, are stored once, and never as a colleague’s', async () => {
  const { members } = await createBusiness(sandbox, { members: [{}, {}] });
  const [anna, tom] = members;
  await Promise.all([share(anna), share(tom)]);
  await signIn(anna);
  await startTracking({ userId: anna.userId, jobId: null, mode: 'shift' });
  await sandbox.faults.add({ path: PINGS, userId: anna.userId, answer: 'lost' });
  await record(anna, 1, 2);
  expect(await bufferedCount()).toBe(2);
  // The first of a new target goes out at once, the next only after a while.
  await record(anna, 3);
  expect(await stored(anna)).toEqual([1, 2, 3]);
  await record(anna, 4);
  expect([await stored(anna), await bufferedCount()]).toEqual([[1, 2, 3], 1]);

  await signIn(tom);
  await startTracking({ userId: tom.userId, jobId: null, mode: 'shift' });
  await record(tom, 5);
  await flushBuffer();
  expect([await stored(anna), await stored(tom), await bufferedCount()]).toEqual([[1, 2, 3], [5], 0]);
});

test('what is seen while a batch is on its way goes with the next', async () => {
  const { members } = await createBusiness(sandbox);
  const [anna] = members;
  await share(anna);
  await signIn(anna);
  await startTracking({ userId: anna.userId, jobId: null, mode: 'shift' });
  await sandbox.faults.add({ path: PINGS, userId: anna.userId, delay: 300 });
  const first = record(anna, 1);
  await vi.waitFor(async () => expect(await bufferedCount()).toBe(1));
  await Promise.all([first, record(anna, 2), flushBuffer()]);
  expect([await stored(anna), await bufferedCount()]).toEqual([[1], 1]);
  await flushBuffer();
  expect([await stored(anna), await bufferedCount()]).toEqual([[1, 2], 0]);
});

test.each([
  [
    'has withdrawn their consent',
    'update service.location_consents set granted = false where team_member_id = $1',
  ],
  ['shares no more', 'update team_members set share_location_enabled = false where id = $1'],
])('the next batch of a member who %s is refused and ends the recording', async (_, change) => {
  const { members } = await createBusiness(sandbox);
  const [anna] = members;
  await share(anna);
  await signIn(anna);
  await startTracking({ userId: anna.userId, jobId: null, mode: 'shift' });
  await sandbox.db.query(change, [anna.id]);
  await record(anna, 1);
  expect([tasks.size, await trackingTarget(), await bufferedCount()]).toEqual([0, null, 0]);
  expect(await stored(anna)).toEqual([]);
});

test('a member on leave is not followed, though their clock runs', async () => {
  const { id, members } = await createBusiness(sandbox);
  const [anna] = members;
  await share(anna);
  await signIn(anna);
  await startTracking({ userId: anna.userId, jobId: null, mode: 'shift' });
  await insertRow(sandbox.db, 'time_off_requests', {
    business_id: id,
    team_member_id: anna.id,
    start_date: '2000-01-01',
    end_date: '2100-01-01',
    status: 'approved',
  });
  const target = await trackingTarget();
  if (target) await recordPositions([{ latitude: 1, longitude: 0, at: new Date().toISOString() }], target);
  expect([tasks.size, await stored(anna)]).toEqual([0, []]);
});

test('of starts and stops in a row the last one holds', async () => {
  const target = { userId: 'u', jobId: null, mode: 'shift' } as const;
  await Promise.all([startTracking(target), stopTracking()]);
  expect(tasks.size).toBe(0);
  await Promise.all([stopTracking(), startTracking(target)]);
  expect(tasks.size).toBe(1);
  await stopTracking();
});
