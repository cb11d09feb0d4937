/*
 * Runs the dashboard calls against a real sandbox filled with the sample business. The tests check
 * which widgets a role gets, what kind of content each brings, and that saving an order keeps a
 * widget's other settings. They share one sandbox and its database, but each signs in as a
 * different member, so the layouts they save do not meet.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { DASHBOARD_WIDGET_TYPES } from '@/rules';
import type { DashboardData, DashboardPayload } from '@/rules/schemas/dashboard-payload';
import { PASSWORD } from '../sample';
import { emailOf, type MemberKey, memberId } from '../sample/larkmoor/team';
import { type Sandbox, startSandbox } from '../server';
import { apiOf, signIn } from '../testing';

let sandbox: Sandbox;
beforeAll(async () => {
  // Port 0 lets the system pick a free one, so the tests can run beside another server.
  sandbox = await startSandbox({ port: 0, sample: true });
});
afterAll(() => sandbox.close());

const callsOf = async (member: MemberKey) => {
  // Only email and password are filled in for signing in; the empty fields just complete the
  // account's shape.
  const account = { id: '', userId: '', name: '', email: emailOf(member), password: PASSWORD };
  return apiOf(sandbox, await signIn(sandbox, account));
};

/**
 * One widget for each kind of payload named here, enough to show that each kind reaches the app.
 */
const KINDS: Partial<Record<string, DashboardPayload['kind']>> = {
  quickNewJob: 'action',
  jobsTodayCount: 'stat',
  invoicesOverview: 'figures',
  todaysJobs: 'list',
  jobsByStatus: 'breakdown',
  schedulePlanner: 'timeline',
  calendarGrid: 'calendar',
  jobsMap: 'map',
  currentJobClock: 'clock',
};

test('the owner may see every widget, and each comes with what it shows', async () => {
  const call = await callsOf('helen');
  // The position makes the id differ from the bare type, so the comparison below shows that the
  // saved ids come back, and in the saved order.
  const widgets = DASHBOARD_WIDGET_TYPES.map((type, at) => ({ id: `m-${type}-${at}`, type }));
  expect((await call('PUT', '/dashboard', { widgets })).status).toBe(204);
  const dashboard: DashboardData = (await call('GET', '/dashboard')).body;
  expect(dashboard.widgets.map(({ id, type }) => ({ id, type }))).toEqual(widgets);
  expect(dashboard.available.map(({ type }) => type)).toEqual(DASHBOARD_WIDGET_TYPES);
  for (const [type, kind] of Object.entries(KINDS)) {
    expect(dashboard.widgets.find((widget) => widget.type === type)?.payload.kind).toBe(kind);
  }
  // Collects every list without rows. Comparing with the exact names also proves that all other
  // lists are filled by the sample data, so a change to that data can fail here.
  const empty = dashboard.widgets.filter(
    ({ payload }) => payload.kind === 'list' && payload.rows.length === 0,
  );
  // Helen is in the office, and drives no van.
  expect(empty.map(({ type }) => type)).toEqual(['myJobsToday', 'mySchedule', 'myRoute', 'myVanStock']);
  // As many as the team's page counts: neither the owner nor the office.
  expect(dashboard.widgets.find(({ type }) => type === 'technicianUtilization')?.payload).toMatchObject({
    caption: expect.stringMatching(/^\d of 4 technicians$/),
  });
});

test('a role leaves out what it may not see, also of a layout that was chosen before', async () => {
  const call = await callsOf('jamie');
  // The layout is saved with the forbidden widget in it, as if it had been chosen under another
  // role; leaving it out is up to the reading call.
  await call('PUT', '/dashboard', {
    widgets: [
      { id: 'a', type: 'profit' },
      { id: 'b', type: 'todaysJobs' },
    ],
  });
  const { widgets, available }: DashboardData = (await call('GET', '/dashboard')).body;
  expect(widgets.map(({ id }) => id)).toEqual(['b']);
  expect(available.map(({ type }) => type)).not.toContain('profit');
});

test('what a widget is set to on the web stays when the phone changes the order', async () => {
  const call = await callsOf('sam');
  const [a, b] = [
    { id: 'a', type: 'checklistsOverview', w: 2, config: { templateIds: ['x'] } },
    { id: 'b', type: 'todaysJobs', w: 1 },
  ];
  const id = memberId('sam');
  // Written straight into the table because the PUT call accepts only id and type, and so could
  // not set a width or a config.
  await sandbox.db.query('insert into service.dashboards values ($1, $2)', [
    id,
    JSON.stringify({ widgets: [a, b] }),
  ]);
  await call('PUT', '/dashboard', {
    widgets: [
      { id: 'b', type: 'todaysJobs' },
      { id: 'a', type: 'checklistsOverview' },
    ],
  });
  // The order is the one the phone sent, while w and config are still those stored before.
  expect(
    await sandbox.db.query('select layout from service.dashboards where team_member_id = $1', [id]),
  ).toEqual([{ layout: { widgets: [b, a] } }]);
});
