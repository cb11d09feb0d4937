import { expect, test } from 'vitest';
import { createBusiness } from '@/sandbox/testing';
import { openApp, phoneOf, sandbox } from './testing';

test('a phone that was put away opens the app for its owner alone', async () => {
  const { members } = await createBusiness(sandbox, { members: [{}] });
  const device = await phoneOf(members[0]);
  const app = openApp(device);
  await app.tap('Jobs');

  device.heldByOwner = false;
  app.leave();
  device.clockAheadMs += 61_000;
  app.comeBack();
  await app.find('Locked');
  await app.tap('Unlock');
  await app.back();
  await app.find('Locked');
  expect(app.isThere('Jobs')).toBe(false);

  device.heldByOwner = true;
  await app.tap('Unlock');
  await app.find(/^Annual boiler service/);
});

test('a key store that is still busy as the app starts signs nobody out', async () => {
  const { members } = await createBusiness(sandbox, { members: [{}] });
  const device = await phoneOf(members[0]);
  device.keyStoreBusyMs = 300;
  const app = openApp(device);
  await app.settled();
  expect(app.isThere('Sign in')).toBe(false);
  await app.tap('Jobs');
  await app.find(/^Annual boiler service/);
});

test('what a member was told does not stay on the phone for the next one', async () => {
  const { members } = await createBusiness(sandbox, { members: [{}] });
  const device = await phoneOf(members[0]);
  const notice = {
    id: 'n',
    title: 'Grace Holloway',
    body: 'The key is under the pot.',
    data: {},
    sticky: false,
  };
  device.shade.set(notice.id, notice);
  const app = openApp(device, { link: 'tavrel:///settings' });
  await app.tap('Sign out');
  await app.find('Sign in');
  await expect.poll(() => device.shade.size).toBe(0);
});
