import { afterAll, beforeAll, expect, test } from 'vitest';
import { insertRow, type NewRow } from '../rows';
import { type Sandbox, startSandbox } from '../server';
import { apiOf, createBusiness, type NewMember, PHOTO, signIn } from '../testing';

let sandbox: Sandbox;
beforeAll(async () => {
  sandbox = await startSandbox({ port: 0 });
});
afterAll(() => sandbox.close());

/** A business with one member and what that member can send about its first job. */
async function setUp(member: NewMember = { role: 'owner' }) {
  const business = await createBusiness(sandbox, { members: [member] });
  const client = await signIn(sandbox, business.members[0]);
  const send = await apiOf(sandbox, client);
  const [job] = business.jobs;
  const about: typeof send = (method, path, ...rest) => send(method, `/jobs/${job.id}${path}`, ...rest);
  return { business, inBusiness: { business_id: business.id }, client, send, about, job };
}

const add = <Table extends Parameters<typeof insertRow>[1]>(table: Table, row: NewRow<Table>) =>
  insertRow(sandbox.db, table, row);

const formOf = (fields: Record<string, string | File>) => {
  const form = new FormData();
  for (const [name, value] of Object.entries(fields)) form.append(name, value);
  return form;
};
const picture = new File([PHOTO], 'plate.jpg', { type: 'image/jpeg' });
const rows = (text: string, ...values: unknown[]) => sandbox.db.query(text, values);

test('nothing of another business’s job can be taken away', async () => {
  const [own, theirs] = await Promise.all([setUp(), setUp()]);
  const id = crypto.randomUUID();
  const parts = [
    'checklists',
    'safety-forms',
    'photos',
    'attachments',
    'expenses',
    'equipment',
    'milestones',
  ];
  const paths = [...parts.map((part) => `${part}/${id}`), `subcontractors/${id}`, `usage/${id}?kind=service`];
  const answers = paths.map((path) => own.send('DELETE', `/jobs/${theirs.job.id}/${path}`));
  for (const answer of await Promise.all(answers)) {
    expect(answer).toMatchObject({ status: 404, body: { key: 'errors.jobs.gone' } });
  }
});

test('a list written on the spot is the job’s and the business’s; a template is copied with its ids', async () => {
  const { client, about, job } = await setUp();
  const items = [{ id: 'f1-a', label: 'Water off', type: 'checkbox' }];
  expect((await about('POST', '/checklists', { name: 'Leaving', items })).status).toBe(204);
  const [template] = (await client.from('checklist_templates').select('id, name, items')).data ?? [];
  expect(template).toMatchObject({ name: 'Leaving', items });
  await about('POST', '/checklists', { templateId: template?.id });
  const { data } = await client.from('job_checklists').select('name, items').eq('job_id', job.id);
  expect(data).toEqual([
    { name: 'Leaving', items },
    { name: 'Leaving', items },
  ]);
  const answered = { name: 'Leaving', items: [{ ...items[0], checked: true }] };
  expect((await about('POST', '/checklists', answered)).status).toBe(400);
});

test('a safety form takes photo and place beside the other answers, and becomes a PDF once it is complete', async () => {
  const { client, about, inBusiness, job } = await setUp();
  const fields = [
    { id: 'leak', type: 'yesno', label: 'Gas leak', required: true },
    {
      id: 'what',
      type: 'input',
      label: 'Where',
      required: true,
      showWhen: { fieldId: 'leak', equals: 'yes' },
    },
    { id: 'plate 1/2', type: 'photo', label: 'Data plate', required: true },
    { id: 'place', type: 'gps', label: 'Place' },
  ];
  const { id } = await add('job_safety_forms', { ...inBusiness, job_id: job.id, name: 'Gas', fields });
  const form = `/safety-forms/${id}`;
  const stored = async () =>
    (await client.from('job_safety_forms').select('fields').eq('id', id).single()).data;

  const photo = formOf({ photo: picture });
  await Promise.all([
    about('POST', `${form}/fields/${encodeURIComponent('plate 1/2')}/photo`, photo),
    about('POST', `${form}/fields/place/location`, { latitude: 51.5, longitude: -0.12, accuracy: null }),
  ]);
  expect(await stored()).toMatchObject({
    fields: [
      fields[0],
      fields[1],
      { ...fields[2], photoStoragePath: expect.stringContaining(job.id) },
      { ...fields[3], gpsLat: 51.5, gpsLng: -0.12, gpsAccuracy: null },
    ],
  });
  expect((await about('POST', `${form}/fields/gone/photo`, formOf({ photo: picture }))).status).toBe(404);

  expect(await about('POST', `${form}/pdf`, {})).toMatchObject({
    status: 400,
    body: { key: 'errors.safetyForms.answerFirst', keyValues: { names: 'Gas leak' } },
  });
  expect((await about('GET', `${form}/pdf`)).body).toEqual({ url: '' });
  await rows(
    `update job_safety_forms set fields = jsonb_set(fields, '{0,yesNoValue}', '"no"') where id = $1`,
    id,
  );
  expect((await about('POST', `${form}/pdf`, {})).status).toBe(204);

  const { url } = (await about('GET', `${form}/pdf`)).body;
  const file = await fetch(url, { headers: { origin: 'http://localhost:8081' } });
  expect(file.headers.get('access-control-allow-origin')).toBe('*');
  expect(file.headers.get('content-type')).toBe('application/pdf');
  expect((await file.text()).slice(0, 5)).toBe('%PDF-');
});

test('a mark-up is a photo of its own, with the stage and caption of the original', async () => {
  const { client, about, job } = await setUp();
  const photo = formOf({ photo: picture, photoStage: 'before', caption: 'Old valve' });
  const { id } = (await about('POST', '/photos', photo)).body;
  await about('POST', `/photos/${id}/markup`, formOf({ photo: picture }));
  const photos = () => client.from('job_photos').select('caption, photo_stage').eq('job_id', job.id);
  const kept = { caption: 'Old valve', photo_stage: 'before' };
  expect((await photos()).data).toEqual([kept, kept]);
  expect((await about('DELETE', `/photos/${id}`)).status).toBe(204);
  expect((await photos()).data).toEqual([kept]);
  expect(await about('POST', '/photos', formOf({ photoStage: 'before' }))).toMatchObject({
    status: 400,
    body: { key: 'errors.mobileApi.takePhotoFirst' },
  });
});

test('an attachment goes by the name that was typed, else by its file’s', async () => {
  const { client, about, job } = await setUp();
  const note = new File(['sound'], 'note.m4a', { type: 'audio/mp4' });
  await about('POST', '/attachments', formOf({ media: note }));
  await about('POST', '/attachments', formOf({ media: note, name: ' Rules ', kind: 'document' }));
  const { data } = await client.from('job_attachments').select('name, content_type').eq('job_id', job.id);
  expect(data).toEqual([
    { name: 'note.m4a', content_type: 'audio/mp4' },
    { name: 'Rules', content_type: 'audio/mp4' },
  ]);
});

test('what is used leaves the stock and comes back; an item has what lies at its locations', async () => {
  const { about, inBusiness, job } = await setUp();
  const shelf = await add('warehouses', { ...inBusiness, name: 'Store', is_default: true });
  const valve = await add('materials', { ...inBusiness, name: 'Valve', unit_cost: 9.5, quantity_on_hand: 3 });
  const lies = { ...inBusiness, warehouse_id: shelf.id, material_id: valve.id, quantity_on_hand: 3 };
  await add('material_stock_locations', lies);
  const stock = () =>
    rows(
      `select item.quantity_on_hand as total, sum(shelf.quantity_on_hand) as lying from materials item
       join material_stock_locations shelf on material_id = item.id where item.id = $1 group by item.id`,
      valve.id,
    );
  const use = (quantity: number) => about('POST', '/usage', { itemId: `material:${valve.id}`, quantity });

  expect((await use(2.5)).body).toEqual({});
  expect((await use(2)).body.warning).toContain('only 0.5 on hand');
  expect(await stock()).toEqual([{ total: -1.5, lying: -1.5 }]);
  expect((await use(0)).body.key).toBe('errors.mobileApi.quantityAboveZero');

  await rows('update materials set unit_cost = 12 where id = $1', valve.id);
  const used = await rows('select id, unit_cost_at_use from job_materials_used where job_id = $1', job.id);
  expect(used.map((row) => row.unit_cost_at_use)).toEqual([9.5, 9.5]);
  for (const { id } of [...used, ...used]) await about('DELETE', `/usage/${id}?kind=material`);
  expect(await stock()).toEqual([{ total: 3, lying: 3 }]);
});

test('time by hand: what was running ends where the new entry begins, and nobody writes a colleague’s', async () => {
  const { business, about, inBusiness } = await setUp({ permissions: ['jobs:read', 'jobs:write'] });
  const [tom] = business.members;
  const clock = () =>
    rows('select clock_in, clock_out from time_entries where team_member_id = $1 order by clock_in', tom.id);
  await add('time_entries', { ...inBusiness, team_member_id: tom.id, clock_in: '2026-07-01T07:00:00Z' });
  const begin = (time: string, more = {}) =>
    about('POST', '/time', { clockInLocal: `2026-07-01T${time}`, entryType: 'work', ...more });

  expect((await begin('07:30')).status).toBe(400);
  expect((await begin('09:00')).status).toBe(204);
  expect(await clock()).toEqual([
    { clock_in: '2026-07-01T07:00:00+00:00', clock_out: '2026-07-01T08:00:00+00:00' },
    { clock_in: '2026-07-01T08:00:00+00:00', clock_out: null },
  ]);
  expect((await begin('10:00', { teamMemberId: crypto.randomUUID() })).status).toBe(403);
  expect((await begin('10:00', { clockOutLocal: '2026-07-01T09:00' })).body.key).toBe(
    'errors.common.endAfterStart',
  );
});

test('worked time is billed once, each entry in whole minutes, at a price per hour', async () => {
  const { business, about, inBusiness, job } = await setUp();
  const service = (pricing_unit: 'hourly' | 'fixed') =>
    add('services', { ...inBusiness, name: 'Labour', default_price: 60, pricing_unit });
  const [hourly, fixed] = [await service('hourly'), await service('fixed')];
  const worked = { ...inBusiness, team_member_id: business.members[0].id, job_id: job.id };
  const from = { ...worked, clock_in: '2026-07-01T08:00:00Z' };
  // 20 minutes and 30 seconds count as 21, twice; the break and what still runs don't.
  await add('time_entries', { ...from, entry_type: 'work', clock_out: '2026-07-01T08:20:30Z' });
  await add('time_entries', { ...from, entry_type: 'work', clock_out: '2026-07-01T08:20:30Z' });
  await add('time_entries', { ...from, entry_type: 'break', clock_out: '2026-07-01T12:00:00Z' });
  await add('time_entries', { ...worked, entry_type: 'work' });

  const bill = (serviceId: string) => about('POST', '/bill-time', { serviceId });
  expect((await bill(fixed.id)).body.key).toBe('errors.jobs.serviceNotHourly');
  expect((await bill(hourly.id)).body).toEqual({ hours: 0.7 });
  expect((await bill(hourly.id)).body.key).toBe('errors.jobs.noUnbilledTime');
  expect(
    await rows('select quantity, unit_price_at_use from job_services_used where job_id = $1', job.id),
  ).toEqual([{ quantity: 0.7, unit_price_at_use: 60 }]);
});

test('a milestone is a share of what the job is worth, and is invoiced once', async () => {
  const { client, about, inBusiness, job } = await setUp();
  const deposit = { name: 'Deposit', basis: 'percent', value: 33.333 };
  expect((await about('POST', '/milestones', deposit)).body.key).toBe(
    'errors.paymentSchedule.addLineItemsFirst',
  );
  await add('job_adhoc_items', {
    ...inBusiness,
    job_id: job.id,
    description: 'Boiler',
    quantity: 2,
    unit_price: 500,
  });
  await about('POST', '/milestones', deposit);
  await about('POST', '/milestones', { name: 'Rest', basis: 'amount', value: 600, dueAt: '2027-03-01' });
  const { data } = await client
    .from('job_payment_milestones')
    .select('*')
    .eq('job_id', job.id)
    .order('sequence');
  expect(data).toMatchObject([
    { name: 'Deposit', amount: 333.33, percent: 33.333, due_at: null, sequence: 0 },
    { name: 'Rest', amount: 600, percent: null, due_at: '2027-03-01', sequence: 1 },
  ]);

  const path = `/milestones/${data?.[0]?.id}`;
  const { invoiceId } = (await about('POST', path, {})).body;
  const invoice = await client
    .from('invoices')
    .select('customer_id, line_items')
    .eq('id', invoiceId)
    .single();
  expect(invoice.data).toMatchObject({ customer_id: job.customer_id, line_items: [{ unitPrice: 333.33 }] });
  for (const method of ['POST', 'DELETE']) {
    expect(await about(method, path, {})).toMatchObject({
      status: 409,
      body: { key: 'errors.paymentSchedule.milestoneAlreadyInvoiced' },
    });
  }
});

test('an expense comes as JSON, or with its receipt as a form', async () => {
  const { client, about, job } = await setUp();
  await about('POST', '/expenses', { description: 'Parking', amount: 4.5 });
  await about('POST', '/expenses', formOf({ description: 'Skip', amount: '120.75', receipt: picture }));
  const nothing = await about('POST', '/expenses', { description: ' ', amount: 3 });
  expect(nothing.body.key).toBe('errors.jobs.expenseDescriptionAndAmount');
  const { data } = await client.from('job_expenses').select('description, amount').eq('job_id', job.id);
  expect(data).toEqual([
    { description: 'Parking', amount: 4.5 },
    { description: 'Skip', amount: 120.75 },
  ]);
});

test('serviced equipment keeps the visit in its history when it is taken off the job', async () => {
  const { client, about, inBusiness, job } = await setUp();
  const boiler = await add('customer_equipment', { ...inBusiness, name: 'Boiler' });
  await about('POST', '/equipment', { equipmentId: boiler.id });
  await about('POST', '/equipment', { equipmentId: boiler.id, notes: 'New seal' });
  const used = await client.from('job_equipment_used').select('id').eq('job_id', job.id);
  for (const { id } of used.data ?? []) await about('DELETE', `/equipment/${id}`);
  expect((await client.from('job_equipment_used').select('id').eq('job_id', job.id)).data).toEqual([]);
  const log = await client.from('equipment_service_log').select('description').eq('equipment_id', boiler.id);
  expect(log.data).toEqual([{ description: job.title }, { description: 'New seal' }]);
});

test('a subcontractor who has left keeps their bookings; a form that leaves a field out clears it', async () => {
  const { client, send, about, job } = await setUp();
  const { id } = (await send('POST', '/subcontractors', { name: 'Aaron', trade: 'Tiler', dayRate: '240.50' }))
    .body;
  await about('POST', '/subcontractors', { subcontractorId: id, agreedCost: 0 });
  await send('PATCH', `/subcontractors/${id}`, { name: 'Aaron Pell' });
  await send('DELETE', `/subcontractors/${id}`);
  const { data } = await client
    .from('job_subcontractors')
    .select('agreed_cost, subcontractors(name, trade, day_rate, is_active)')
    .eq('job_id', job.id);
  const left = { name: 'Aaron Pell', trade: null, day_rate: null, is_active: false };
  expect(data).toEqual([{ agreed_cost: 0, subcontractors: left }]);
  expect((await about('POST', '/subcontractors', { subcontractorId: id, agreedCost: 5 })).status).toBe(404);
});

test('who arrives at a job is clocked on there, and off as they leave, by the times of their positions', async () => {
  const { business, inBusiness, send, job } = await setUp({ name: 'Tom Reed' });
  const [tom] = business.members;
  await rows(
    `insert into service.business_settings (business_id, auto_clock_enabled) values ($1, true)`,
    business.id,
  );
  await rows(`update team_members set share_location_enabled = true where id = $1`, tom.id);
  await send('POST', '/location/consent', { granted: true, appVersion: null });
  const at = (minute: number) => `2027-03-01T09:${String(minute).padStart(2, '0')}:00.000Z`;
  const seen = (minute: number, latitude: number) => ({
    jobId: job.id,
    latitude,
    longitude: -0.1263,
    at: at(minute),
  });
  const worked = () =>
    rows(
      `select job_id, clock_in, clock_out, source from time_entries where business_id = $1`,
      inBusiness.business_id,
    );

  // The house stands at 51.4816.
  await send('POST', '/location/pings', { pings: [seen(12, 51.482), seen(10, 51.5)] });
  const entry = { job_id: job.id, source: 'auto', clock_in: expect.stringContaining('09:12') };
  expect(await worked()).toEqual([{ ...entry, clock_out: null }]);
  await send('POST', '/location/pings', { pings: [seen(40, 51.4817), seen(45, 51.5), seen(50, 51.4816)] });
  // Back for a forgotten spanner, they stay off the clock.
  expect(await worked()).toEqual([{ ...entry, clock_out: expect.stringContaining('09:40') }]);
  expect(
    await rows(`select title from notifications where user_id = $1 order by created_at`, tom.userId),
  ).toMatchObject([
    { title: expect.stringMatching(/^Clocked on at 9:12/) },
    { title: expect.stringMatching(/^Clocked off at 9:40/) },
  ]);
});
