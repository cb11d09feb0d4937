import { expect, test } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { APP_FOLDER } from './device';
import { openApp, phoneOf, sandbox } from './testing';

test('the launch picture stays until there is something to see', async () => {
  const { members } = await createBusiness(sandbox, { members: [{}] });
  const app = openApp(await phoneOf(members[0]));
  await app.find('Jobs');
  await expect.poll(() => app.log.uncovered).toContain('Jobs');
  // Icons are letters of a font of their own.
  expect(app.log.uncovered).toMatch(/\p{Private_Use}/u);
});

test('the system’s buttons can be read on an app that was made dark', async () => {
  const { members } = await createBusiness(sandbox, { members: [{}] });
  const device = await phoneOf(members[0]);
  const app = openApp(device, { link: 'tavrel:///settings/appearance' });
  await app.tap('Dark');
  await expect.poll(() => device.buttons).toBe('light');
});

test('an app whose screens were closed while it ran on behind opens anew', async () => {
  const { members, jobs } = await createBusiness(sandbox, { members: [{}] });
  const app = openApp(await phoneOf(members[0]));
  await app.tap('Jobs');
  await app.find(/^Annual boiler service/);
  app.tapNotice({ id: 'n', title: 'News', data: { url: `/jobs/${jobs[0].id}` }, sticky: false });
  await app.find('Add a note');
  app.swipeAway();
  await app.gone('Add a note');
  app.open();
  await app.tap('Jobs');
  await app.find(/^Annual boiler service/);
  await app.settled();
  expect(app.isThere('Add a note')).toBe(false);
});

test.each(['now', 'drawing'] as const)('what ends the app (%s) is written down first', async (when) => {
  const { members } = await createBusiness(sandbox, { members: [{}] });
  const device = await phoneOf(members[0]);
  const app = openApp(device);
  await app.tap('Jobs');
  await app.find(/^Annual boiler service/);
  await app.settled();
  app.fail('burst pipe', when);
  if (when === 'drawing') await app.tap(/^Annual boiler service/);
  await expect.poll(() => app.hasEnded()).toBe(true);
  expect(app.log.errors.splice(0).join()).toContain('burst pipe');
  const reports = device.files.get(`${APP_FOLDER}/files/offline/error-reports.json.json`);
  expect(reports?.toString()).toContain('burst pipe');
});

test('an answer that was sent from the pocket is known in the next cellar, too', async () => {
  const { id: businessId, members, jobs } = await createBusiness(sandbox, { members: [{}] });
  const jobId = jobs[0].id;
  const items = [{ id: 'gas', type: 'checkbox', label: 'Gas is off' }];
  await insertRow(sandbox.db, 'job_checklists', {
    business_id: businessId,
    job_id: jobId,
    name: 'Arrival',
    items,
  });
  const device = await phoneOf(members[0]);
  const link = `tavrel:///job/${jobId}`;
  const first = openApp(device, { link });
  await first.find('Gas is off');
  await first.settled();
  first.setOnline(false);
  await first.tap('Gas is off');
  await first.find(/waiting for a signal/);
  first.leave();
  first.setOnline(true);
  const stored = `select items->0->'checked' as checked from job_checklists where job_id = $1`;
  await expect.poll(() => sandbox.db.query(stored, [jobId])).toEqual([{ checked: true }]);
  await first.settled();
  first.end();

  device.online = false;
  const second = openApp(device, { link });
  const box = async () => (await second.find('Gas is off')).within?.node.props;
  await expect.poll(box).toMatchObject({ accessibilityState: { checked: true } });
});
