import { expect, test, vi } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { createDay, FLUE, WHOLE_DAY } from '@/sandbox/testing-day';
import { newDevice } from './device';
import { openApp, phoneOf, sandbox } from './testing';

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
    bytes: new TextEncoder().encode('boiler'),
  });
  await second.tap('Take photo');
  await second.tap('Sign');
  await second.dot('Sign in the box with a finger.');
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
  await vi.waitFor(async () => expect(await arrived()).toMatchObject(hers), 10_000);
  third.followLink('tavrel:///settings');
  await third.tap('Sign out');

  await signIn(third, tom);
  await vi.waitFor(async () => expect(await arrived()).toEqual(WHOLE_DAY), 20_000);
  await third.gone(/waiting/);
});

test('photos, answers and signatures from a cellar outlive the app and arrive once', async () => {
  const {
    id: businessId,
    members: [tom],
    jobs: [job],
  } = await createBusiness(sandbox, { members: [{ name: 'Tom Reed' }] });
  const fields = [
    { id: 'leak', type: 'yesno', label: 'Any appliance unsafe', required: true },
    { id: 'what', type: 'input', label: 'What is wrong', showWhen: { fieldId: 'leak', equals: 'yes' } },
    { id: 'engineer', type: 'signature', label: 'Engineer', required: true },
  ];
  const form = { business_id: businessId, job_id: job.id, name: 'Gas safety', fields };
  await insertRow(sandbox.db, 'job_safety_forms', form);
  const device = await phoneOf(tom);

  const first = openApp(device);
  await first.tap('Jobs');
  await first.find(/^Annual boiler service/);
  await first.settled();
  first.setOnline(false);
  await first.tap(/^Annual boiler service/);
  for (const stage of ['Before', 'During', 'After']) {
    device.nextItems.push({ name: `${stage}.jpg`, type: 'image/jpeg', bytes: Buffer.from(stage) });
    await first.tap(stage);
    await first.tap('Take photo');
  }
  await first.find('3 waiting');
  await first.tap('Yes');
  await first.type('What is wrong', 'The flue is loose');
  // The lowest button first: the member signs the job off, then the form.
  for (const signer of ['Sign', 'Sign', 'Customer signs']) {
    await first.tap(signer);
    await first.dot('Sign in the box with a finger.');
    await first.tap('Save signature');
    await first.gone('Save signature');
  }
  await first.putAway();
  first.end();

  const second = openApp(device);
  await second.tap('Jobs');
  await second.tap(/^Annual boiler service/);
  await second.find('3 of 3');
  await second.find('3 waiting');
  second.setOnline(true);
  await second.find('Open the after photo');
  await second.gone(/waiting/);
  const stored = `select customer_signature_name as customer, fields,
    (select array_agg(photo_stage order by created_at) from job_photos where job_id = $1) as photos
    from jobs join job_safety_forms on job_id = jobs.id where jobs.id = $1`;
  expect(await sandbox.db.query(stored, [job.id])).toMatchObject([
    {
      customer: 'Grace Holloway',
      fields: [
        { yesNoValue: 'yes' },
        { inputValue: 'The flue is loose' },
        { signatureData: expect.stringMatching(/^data:image/) },
      ],
      photos: ['before', 'during', 'after'],
    },
  ]);
});
