import { expect, test, vi } from 'vitest';
import { PHOTO } from '@/sandbox/testing';
import { createDay, FLUE, WHOLE_DAY } from '@/sandbox/testing-day';
import { newDevice } from './device';
import { openApp, sandbox } from './testing';

type App = ReturnType<typeof openApp>;

async function signIn(app: App, { email, password }: { email: string; password: string }) {
  await app.type('Email', email);
  await app.type('Password', password);
  await app.tap('Sign in');
  await openJob(app);
}

async function openJob(app: App) {
  await app.tap('Jobs');
  await app.tap(/^Annual boiler service/);
  await app.find(FLUE);
}

async function chooseStage(app: App, stage: string) {
  await app.tap(/^Stage: /);
  await app.tap(stage);
  await app.answer('Confirm');
}

async function writeNote(app: App, text: string) {
  await app.type('Add a note', text);
  await app.tap('Add note');
}

test('a day in the cellar, on a phone that dies twice and that two share, arrives once, in order, under each name', async () => {
  const { tom, anna, arrived } = await createDay(sandbox);
  const device = newDevice();
  const first = openApp(device);
  await signIn(first, tom);
  await first.find('No notes yet.');
  first.setOnline(false);
  await first.tap('Clock in');
  await chooseStage(first, 'Travelling');
  await chooseStage(first, 'On site');
  await writeNote(first, 'The pump is loud.');
  await first.tap(FLUE);
  await first.find('5 changes waiting for a signal');
  await first.putAway();
  first.end();

  const second = openApp(device);
  await second.find('5 changes waiting for a signal');
  await openJob(second);
  device.nextItems.push({
    name: 'boiler.jpg',
    type: 'image/jpeg',
    bytes: Buffer.from(PHOTO),
  });
  await second.tap('Take photo');
  await second.tap('Sign');
  await second.draw('Sign in the box with a finger.');
  await second.tap('Save signature');
  await writeNote(second, 'Bearing replaced.');
  await second.find('8 changes waiting for a signal');
  // The system ends it without a word.
  second.end();

  const third = openApp(device);
  await third.find('8 changes waiting for a signal');
  await openJob(third);
  await chooseStage(third, 'Completed');
  await third.tap('End working day');
  await third.find('10 changes waiting for a signal');
  expect(await arrived()).toMatchObject({ stage: 'scheduled', photos: 0, notes: null, hours: null });

  // His session was ended elsewhere meanwhile, and a colleague takes the phone.
  await sandbox.faults.endSessions(tom.userId);
  third.setOnline(true);
  await signIn(third, anna);
  await third.tap('Clock in');
  await writeNote(third, 'I take over from Tom.');
  await third.tap('End working day');
  const hers = { notes: ['Anna Bell: I take over from Tom.'], hours: ['Anna Bell worked'], photos: 0 };
  await vi.waitFor(async () => expect(await arrived()).toMatchObject(hers));
  third.followLink('tavrel:///settings');
  await third.tap('Sign out');

  await signIn(third, tom);
  await vi.waitFor(async () => expect(await arrived()).toEqual(WHOLE_DAY));
  await third.gone(/waiting/);
});
