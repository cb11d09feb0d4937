import { expect, test } from 'vitest';
import { createBusiness } from '@/sandbox/testing';
import { newDevice } from './device';
import { openApp, sandbox } from './testing';

test('a note written in a cellar outlives the app and is sent once when the signal is back', async () => {
  const { members, jobs } = await createBusiness(sandbox, { members: [{}] });
  const [tom] = members;
  const device = newDevice();

  const first = openApp(device);
  await first.type('Email', tom.email);
  await first.type('Password', tom.password);
  await first.tap('Sign in');
  await first.tap('Jobs');
  await first.tap(/^Annual boiler service/);
  await first.find('No notes yet.');
  first.setOnline(false);
  await first.type('Add a note', 'Bled the radiators');
  await first.tap('Add note');
  await first.find('1 change waiting for a signal');
  await first.putAway();
  first.end();

  const second = openApp(device);
  await second.find('1 change waiting for a signal');
  await second.tap('Jobs');
  await second.tap(/^Annual boiler service/);
  await second.find('No notes yet.');
  second.setOnline(true);
  await second.gone('1 change waiting for a signal');
  expect(await sandbox.db.query('select body from job_notes where job_id = $1', [jobs[0].id])).toEqual([
    { body: 'Bled the radiators' },
  ]);
});
