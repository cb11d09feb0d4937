// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const tasks = new Set<string>();
vi.doMock('@/platform/background-location', () => ({
  tracksInBackground: true,
  updatesRun: async (task: string) => tasks.has(task),
  startUpdates: async (task: string) => void tasks.add(task),
  stopUpdates: async (task: string) => void tasks.delete(task),
}));
vi.doMock('./tracking-permission', () => ({ hasTrackingPermission: async () => true }));
const { useBackgroundLocation } = await import('./background-location');

test('whoever clocks off is followed no longer, also when the consent could not be read again', async () => {
  const { id, members } = await createBusiness(sandbox, { members: [{}] });
  const [tom] = members;
  await sandbox.db.query('update team_members set share_location_enabled = true where id = $1', [tom.id]);
  await sandbox.db.query('insert into service.location_consents values ($1, true)', [tom.id]);
  await insertRow(sandbox.db, 'time_entries', { business_id: id, team_member_id: tom.id });
  const { client, run } = await signIn(tom);
  run(useBackgroundLocation);
  await vi.waitFor(() => expect(tasks.size).toBe(1));

  await sandbox.faults.add({ path: '/api/mobile/location/consent', userId: tom.userId, answer: 500 });
  await client.refetchQueries({ queryKey: ['location-consent'] });
  await sandbox.db.query('update time_entries set clock_out = now() where team_member_id = $1', [tom.id]);
  await client.refetchQueries({ queryKey: ['open-time-entry'] });
  await vi.waitFor(() => expect(tasks.size).toBe(0));
});
