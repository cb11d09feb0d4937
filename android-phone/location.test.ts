import { expect, test, vi } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { createBusiness, type TestMember } from '@/sandbox/testing';
import type { Device } from './device';
import { openApp, phoneOf, sandbox } from './testing';

const TEN_MINUTES = 10 * 60_000;

/** A technician on their way to work who has agreed that the phone tells where they are. */
async function setUp() {
  const business = await createBusiness(sandbox, { members: [{}] });
  const [tom] = business.members;
  await sandbox.db.query(`update team_members set share_location_enabled = true where id = $1`, [tom.id]);
  await sandbox.db.query(`insert into service.location_consents values ($1, true)`, [tom.id]);
  const device = await phoneOf(tom);
  device.allowed.add('ACCESS_FINE_LOCATION').add('ACCESS_BACKGROUND_LOCATION');
  return { ...business, tom, device };
}

const at = (latitude: number) => ({ latitude, longitude: -0.12, accuracy: 10 });

const latitudes = async ({ id }: TestMember) => {
  const rows = await sandbox.db.query<{ latitude: number }>(
    `select latitude from service.location_pings where team_member_id = $1 order by at`,
    [id],
  );
  return rows.map(({ latitude }) => latitude);
};
const arrived = (member: TestMember, ...wanted: number[]) =>
  vi.waitFor(async () => expect(await latitudes(member)).toEqual(wanted));
const isFollowed = (device: Device, wanted: boolean) =>
  vi.waitFor(() => expect(device.tasks.size).toBe(wanted ? 1 : 0));

test('a working day is recorded from its first tap to its last, also while the app is closed', async () => {
  const { tom, device } = await setUp();
  const app = openApp(device);
  await app.find('Start working day');
  app.moveTo(at(51.1));
  expect(device.tasks.size).toBe(0);
  await app.tap('Start working day');
  await isFollowed(device, true);
  app.moveTo(at(51.2));
  await arrived(tom, 51.2);
  // A tap that is still on its way when the app ends waits to be sent again by hand.
  await app.settled();
  app.end();

  device.clockAheadMs += TEN_MINUTES;
  const behind = openApp(device, { behind: true });
  behind.moveTo(at(51.3));
  await arrived(tom, 51.2, 51.3);

  behind.open();
  await behind.settled();
  await behind.tap('End working day');
  await isFollowed(device, false);
  behind.moveTo(at(51.4));
  await behind.settled();
  expect(await latitudes(tom)).toEqual([51.2, 51.3]);
});

test('leave ends the recording with the next sending; back at work it goes on', async () => {
  const { id, tom, device } = await setUp();
  await insertRow(sandbox.db, 'time_entries', { business_id: id, team_member_id: tom.id });
  const app = openApp(device);
  await isFollowed(device, true);
  app.leave();

  const leave = { start_date: '2000-01-01', end_date: '2100-01-01', status: 'approved' } as const;
  await insertRow(sandbox.db, 'time_off_requests', { business_id: id, team_member_id: tom.id, ...leave });
  app.moveTo(at(51.5));
  await isFollowed(device, false);
  app.comeBack();
  await app.settled();
  expect([device.tasks.size, await latitudes(tom)]).toEqual([0, []]);

  app.leave();
  await sandbox.db.query('delete from time_off_requests where team_member_id = $1', [tom.id]);
  app.comeBack();
  await isFollowed(device, true);
});

test('a phone that refuses says so for as long as it does, and then tells again', async () => {
  const { id, tom, jobs, device } = await setUp();
  await insertRow(sandbox.db, 'time_entries', {
    business_id: id,
    team_member_id: tom.id,
    job_id: jobs[0].id,
  });
  const before = openApp(device);
  await isFollowed(device, true);
  // The system ends an app from which a permission is taken.
  before.end();
  device.allowed.clear();
  const app = openApp(device);
  await app.find(/^Location sharing is off/);
  app.leave();
  device.allowed.add('ACCESS_FINE_LOCATION').add('ACCESS_BACKGROUND_LOCATION');
  app.comeBack();
  await app.gone(/^Location sharing is off/);
  app.moveTo(at(51.6));
  await arrived(tom, 51.6);

  await app.tap(/^More/);
  await app.tap('Settings');
  await app.tap('Share my location');
  await isFollowed(device, false);
});

test('with location switched off the clock asks for nothing, and a form that wants the place does', async () => {
  const { id, jobs, device } = await setUp();
  const fields = [{ id: 'place', type: 'gps', label: 'Where the test was made' }];
  const form = { business_id: id, job_id: jobs[0].id, name: 'Gas safety', fields };
  await insertRow(sandbox.db, 'job_safety_forms', form);
  device.locating = 'off';
  const app = openApp(device);
  await app.tap('Start working day');
  await app.find('End working day');
  await app.settled();
  expect(app.log.dialogs).toEqual([]);
  await app.tap('Jobs');
  await app.tap(/^Annual boiler service/);
  await app.tap('Record location');
  await app.answer('Turn on');
  await app.find(/±12m/);
  device.locating = 'rough';
  await app.tap('Record it again');
  await app.find(/±2000m/);
});
