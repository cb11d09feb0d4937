import { expect } from '@playwright/test';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { button, openAs, sandbox, test } from './support';

test('a double tap on “Start travel” does not leave the job that has just begun', async ({ page }) => {
  const {
    id: business_id,
    members: [tom],
    jobs: [before, next],
  } = await createBusiness(sandbox, {
    members: [{}],
    jobs: [{ title: 'Boiler service' }, { title: 'Leaking valve' }],
  });
  const entry = { business_id, team_member_id: tom.id, entry_type: 'work' as const };
  await insertRow(sandbox.db, 'time_entries', { ...entry, job_id: before.id });

  await openAs(page, tom, `/job/${next.id}`);
  const travel = button(page, 'Start travel');
  // Waits until the page has come to rest.
  await travel.hover();
  const place = await travel.boundingBox();
  if (!place) throw new Error('The button is nowhere on the page.');
  const tap = () => page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
  const leave = button(page, 'Leave job');
  await tap();
  await expect(leave).toBeVisible();
  await tap();
  await button(page, 'End travel').click();
  await expect(leave).toBeVisible();
  await expect(button(page, 'Start break')).toBeVisible();
});

test('a second tap on “Approve” does not answer the next colleague’s request', async ({ page }) => {
  const {
    id: business_id,
    members: [owner, tom, priya],
  } = await createBusiness(sandbox, {
    members: [{ role: 'owner' }, { name: 'Tom Reed' }, { name: 'Priya Shah' }],
    jobs: [],
  });
  for (const [{ id: team_member_id }, day] of [
    [tom, '2030-05-06'],
    [priya, '2030-05-07'],
  ] as const) {
    const request = {
      business_id,
      team_member_id,
      start_date: day,
      end_date: day,
      status: 'pending' as const,
    };
    await insertRow(sandbox.db, 'time_off_requests', request);
  }

  await openAs(page, owner, '/requests');
  // The page hangs on its end: the other request comes down to where this one was.
  const approve = button(page, 'Approve').last();
  await approve.hover();
  const place = await approve.boundingBox();
  if (!place) throw new Error('The button is nowhere on the page.');
  // On a slow line the answer comes long after the first tap.
  await sandbox.faults.add({ path: '/api/mobile/time-off/*', userId: owner.userId, delay: 1500 });
  const tap = () => page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
  await tap();
  await page.getByText('Priya Shah', { exact: true }).waitFor({ state: 'hidden' });
  await tap();
  await page.waitForTimeout(1000);
  await expect(page.getByText('Tom Reed', { exact: true })).toBeVisible();
});

test('whoever taps on through the months of a calendar always hits its arrow', async ({ page }) => {
  const {
    members: [owner],
  } = await createBusiness(sandbox);
  // This month touches six weeks, the next one five.
  await openAs(page, owner, `/timesheet/new?memberId=${owner.id}&date=2026-05-15`);
  await button(page, /15 May/).click();
  const next = button(page, 'Next month');
  await next.hover();
  const place = await next.boundingBox();
  if (!place) throw new Error('The arrow is nowhere on the page.');
  for (const month of ['June 2026', 'July 2026']) {
    await page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
    await expect(page.getByText(month)).toBeVisible();
  }
});
