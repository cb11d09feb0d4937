// @vitest-environment node
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { insertRow } from '@/sandbox/rows';
import { type Sandbox, startSandbox } from '@/sandbox/server';
import { createBusiness } from '@/sandbox/testing';
import type { Write } from '.';
import { installPhone, letPass, phone, soon, startApp, waiting } from './test-phone';

let sandbox: Sandbox;
beforeAll(async () => {
  sandbox = await startSandbox({ port: 0 });
  installPhone(sandbox.url);
});
afterAll(() => sandbox.close());

beforeEach(() => {
  vi.useRealTimers();
  Object.assign(phone, { hasSignal: true, sent: [] });
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  return sandbox.faults.clear();
});

async function setUp() {
  const business = await createBusiness(sandbox);
  const [member] = business.members;
  const [job] = business.jobs;
  const app = await startApp();
  await app.signIn(member, business.id);
  const clock = { businessId: business.id, teamMemberId: member.id, latitude: 51.5, longitude: -0.1 };
  return { business, member, job, app, clock };
}

const stretches = (memberId: string) =>
  sandbox.db.query<{ job: string | null; from: number; to: number | null }>(
    `select job_id as job, extract(epoch from clock_in)::float8 * 1000 as from,
       extract(epoch from clock_out)::float8 * 1000 as to
     from time_entries where team_member_id = $1 order by clock_in`,
    [memberId],
  );

test.each([
  ['a switch', 'time-switch', [0, 30, 60, 90]],
  ['the end of a day', 'time-clock-out', [0, 30, 60, 90]],
] as const)(
  '%s that was held up and is sent again gives the hours as they were',
  async (_, kind, minutes) => {
    const { app, member, business, clock, job } = await setUp();
    const start = Date.now() - 4 * 3_600_000;
    const [morning, held, noon, evening] = minutes.map((minute) => start + minute * 60_000);
    const time = (at = 0) => ({ ...clock, at: new Date(at).toISOString() });
    const tap = (tapped: Write<'time-switch'> | Write<'time-clock-out'>) => app.outbox.performOrQueue(tapped);
    const labelKey = 'mobile.queueLabel.clockedOn';
    const begin = (at?: number) =>
      tap({ kind: 'time-switch', payload: { ...time(at), entryType: 'work' }, labelKey });

    await begin(morning);
    await sandbox.faults.add({ path: '/rest/v1/time_entries', delay: 60_000 });
    const payload = { ...time(held), entryType: 'break' as const, jobId: job.id };
    void (kind === 'time-switch'
      ? tap({ kind, payload, labelKey })
      : tap({ kind, payload: time(held), labelKey }));
    await soon(() => expect(phone.sent.length).toBeGreaterThan(3));
    await sandbox.faults.clear();

    // The app ends in the middle of it; the next taps arrive, and then the member sends the first one again.
    const { outbox } = await startApp();
    outbox.setOutboxOwner({ userId: member.userId, businessId: business.id });
    expect(waiting()).toEqual([`${kind} needs-review`]);
    const next = (payload: Write<'time-switch'>['payload']) =>
      outbox.performOrQueue({ kind: 'time-switch', payload, labelKey });
    await next({ ...time(noon), entryType: 'travel' });
    await outbox.performOrQueue({ kind: 'time-clock-out', payload: time(evening), labelKey });
    await outbox.retryItem(outbox.outboxSnapshot()[0]?.id ?? '');
    await soon(() => expect(waiting()).toEqual([]));
    const between = kind === 'time-switch' ? [{ job: job.id, from: held, to: noon }] : [];
    expect(await stretches(member.id)).toEqual([
      { job: null, from: morning, to: held },
      ...between,
      { job: null, from: noon, to: evening },
    ]);
  },
);

test('no stretch ends before it began, however slow the clock of the phone is', async () => {
  const { member, clock } = await setUp();
  const { performOperation } = await import('./operations');
  const { signal } = new AbortController();
  const id = () => crypto.randomUUID();
  const now = { ...clock, at: null };
  await performOperation('time-switch', { ...now, entryType: 'work' }, id(), signal);
  letPass(-240);
  const slow = { ...clock, at: new Date().toISOString() };
  await performOperation('time-switch', { ...slow, entryType: 'travel' }, id(), signal);
  await performOperation('time-clock-out', now, id(), signal);
  const stored = await stretches(member.id);
  expect(stored).toHaveLength(2);
  for (const { from, to } of stored) expect(to).toBeGreaterThanOrEqual(from);
});

test('time on a job that the office has deleted counts without it', async () => {
  const { app, member, clock, job } = await setUp();
  phone.hasSignal = false;
  await app.outbox.performOrQueue({
    kind: 'time-switch',
    payload: { ...clock, jobId: job.id, entryType: 'work', at: new Date().toISOString() },
    labelKey: 'mobile.queueLabel.clockedOn',
    jobId: job.id,
  });
  await sandbox.db.query('delete from jobs where id = $1', [job.id]);
  phone.hasSignal = true;
  await app.outbox.drainNow();
  await soon(() => expect(waiting()).toEqual([]));
  expect(await stretches(member.id)).toMatchObject([{ job: null, to: null }]);
});

test('a clock-off or switch that arrives a day late leaves the time that began since alone', async () => {
  const { business, member, clock } = await setUp();
  const yesterday = new Date(Date.now() - 86_400_000).toISOString();
  const entry = { business_id: business.id, team_member_id: member.id, entry_type: 'work' } as const;
  await insertRow(sandbox.db, 'time_entries', { ...entry, clock_in: new Date().toISOString() });
  const late = { ...clock, at: yesterday };
  const closed = { messageKey: 'mobile.queue.stretchClosed' };
  const { performOperation } = await import('./operations');
  const { signal } = new AbortController();

  const id = crypto.randomUUID();
  await expect(performOperation('time-clock-out', late, id, signal)).rejects.toMatchObject(closed);
  const switching = { ...late, entryType: 'break' } as const;
  await expect(performOperation('time-switch', switching, id, signal)).rejects.toMatchObject(closed);
  const entries = 'select entry_type, clock_out from time_entries where team_member_id = $1';
  expect(await sandbox.db.query(entries, [member.id])).toEqual([{ entry_type: 'work', clock_out: null }]);

  // Yesterday's own entry, forgotten open, ends at the time of the tap.
  const clockIn = new Date(Date.parse(yesterday) - 3_600_000).toISOString();
  const old = await insertRow(sandbox.db, 'time_entries', { ...entry, clock_in: clockIn });
  await performOperation('time-clock-out', late, id, signal);
  await performOperation('time-clock-out', late, id, signal);
  const ended = 'select clock_out from time_entries where id = $1 and clock_out = $2';
  expect(await sandbox.db.query(ended, [old.id, yesterday])).toHaveLength(1);
});
