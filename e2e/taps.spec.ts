import { expect, type Locator, type Page } from '@playwright/test';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { button, openAs, sandbox, test } from './support';

/**
 * Taps, and taps the same place again as soon as something else has come there. The page's clock hardly moves in
 * between, however long the machine takes.
 */
async function tapTwice(page: Page, target: Locator, hasChanged: () => Promise<boolean>, meanwhile = 0) {
  // Waits until the page has come to rest.
  await target.hover();
  const place = await target.boundingBox();
  if (!place) throw new Error('The button is nowhere on the page.');
  const tap = () => page.mouse.click(place.x + place.width / 2, place.y + place.height / 2);
  await page.clock.pauseAt((await page.evaluate(() => Date.now())) + 30_000);
  await tap();
  await page.clock.runFor(meanwhile);
  await expect(async () => {
    await page.clock.runFor(10);
    expect(await hasChanged()).toBe(true);
  }).toPass({ intervals: [20] });
  // The page looks where its parts are now.
  await page.clock.runFor(50);
  await tap();
  await page.clock.resume();
}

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

  await page.clock.install();
  await openAs(page, tom, `/job/${next.id}`);
  const leave = button(page, 'Leave job');
  await tapTwice(page, button(page, 'Start travel'), () => leave.isVisible());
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

  await page.clock.install();
  await openAs(page, owner, '/requests');
  // On a slow line the answer comes long after the first tap.
  await sandbox.faults.add({ path: '/api/mobile/time-off/*', userId: owner.userId, delay: 1500 });
  // The page hangs on its end: the other request comes down to where this one was.
  await tapTwice(
    page,
    button(page, 'Approve').last(),
    () => page.getByText('Priya Shah', { exact: true }).isHidden(),
    1500,
  );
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
