import { expect, test } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { createBusiness, PHOTO } from '@/sandbox/testing';
import { openApp, phoneOf, sandbox } from './testing';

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
    { id: 'place', type: 'gps', label: 'Where the test was made' },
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
    device.nextItems.push({ name: `${stage}.jpg`, type: 'image/jpeg', bytes: Buffer.from(PHOTO) });
    await first.tap(stage);
    await first.tap('Take photo');
  }
  await first.find('3 waiting');
  await first.tap('Yes');
  await first.type('What is wrong', 'The flue is loose');
  // The lowest button first: the member signs the job off, then the form.
  for (const signer of ['Sign', 'Sign', 'Customer signs']) {
    await first.tap(signer);
    await first.draw('Sign in the box with a finger.');
    await first.tap('Save signature');
    await first.gone('Save signature');
  }
  await first.tap('Record location');
  await first.find(/±12m/);
  await first.putAway();
  first.end();

  const second = openApp(device);
  await second.tap('Jobs');
  await second.tap(/^Annual boiler service/);
  await second.find('3 of 4');
  await second.find('3 waiting');
  await second.find('Remove');
  device.nextItems.push({ name: 'ticket.jpg', type: 'image/jpeg', bytes: Buffer.from(PHOTO) });
  await second.tap('Add expense');
  await second.type('Description', 'Parking');
  await second.type('Amount', '4.50');
  await second.tap('Photograph receipt');
  await second.find('Retake receipt');
  await second.tap('Add expense');
  await second.find('Parking · £4.50');
  second.setOnline(true);
  await second.find('Open the after photo');
  await second.gone(/waiting/);
  const stored = `select customer_signature_name as customer, fields,
    (select array_agg(photo_stage order by created_at) from job_photos where job_id = $1) as photos,
    (select array_agg(description) from job_expenses where job_id = $1) as expenses
    from jobs join job_safety_forms on job_id = jobs.id where jobs.id = $1`;
  expect(await sandbox.db.query(stored, [job.id])).toMatchObject([
    {
      customer: 'Grace Holloway',
      fields: [
        { yesNoValue: 'yes' },
        { inputValue: 'The flue is loose' },
        { signatureData: expect.stringMatching(/^data:image/) },
        { gpsAccuracy: 12 },
      ],
      photos: ['before', 'during', 'after'],
      expenses: ['Parking'],
    },
  ]);
});
