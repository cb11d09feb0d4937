import { expect, type Locator, type Page } from '@playwright/test';
import { insertRow } from '@/sandbox/rows';
import { TECHNICIAN } from '@/sandbox/sample/small-firm';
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
  await expect(page.getByText('Priya Shah', { exact: true })).toBeVisible();
  await expect(page.getByText('Nothing waiting')).toBeHidden();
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

test('a tab that is moved up twice by the same finger is moved up twice', async ({ page }) => {
  const {
    members: [owner],
  } = await createBusiness(sandbox);
  await openAs(page, owner, '/customise-tabs');
  const up = button(page, 'Move Dispatch left');
  await up.hover();
  const place = await up.boundingBox();
  if (!place) throw new Error('The arrow is nowhere on the page.');
  const order = () => button(page, /^Move .* left$/).evaluateAll((all) => all.map((one) => one.ariaLabel));
  const moved = (...names: string[]) => names.map((name) => `Move ${name} left`);
  for (const expected of [
    moved('Dashboard', 'Jobs', 'Dispatch', 'Schedule'),
    moved('Dashboard', 'Dispatch', 'Jobs', 'Schedule'),
  ]) {
    await page.touchscreen.tap(place.x + place.width / 2, place.y + place.height / 2);
    await expect.poll(order).toEqual(expected);
    // Longer than two taps that were meant as one.
    await page.waitForTimeout(600);
  }
});

test('“Clock in” stays in its place when the stages above it come', async ({ page }) => {
  const { members, jobs } = await createBusiness(sandbox);
  const [{ userId }] = members;
  await sandbox.faults.add({ path: '/rest/v1/trade_configs', userId, delay: 3000 });
  await openAs(page, members[0], `/job/${jobs[0].id}`);
  const clockIn = button(page, 'Clock in');
  await expect(clockIn).toBeVisible();
  const place = await clockIn.boundingBox();
  await expect(button(page, /^Next stage/)).toBeVisible();
  expect(await clockIn.boundingBox()).toEqual(place);
});

/** Taps what shows up as soon as a thumb can, wherever it has gone by then, and looks what the tap has hit. */
async function oneThumb(page: Page) {
  const hits: (string | null)[] = [];
  await page.exposeFunction('noteHit', (name: string | null) => hits.push(name));
  await page.addInitScript(() => {
    const controls = '[role=button], [role=tab], [role=link], [role=checkbox], input, textarea';
    const nameOf = (hit: Element) => hit.ariaLabel || hit.textContent || hit.tagName;
    const note = ({ target }: Event) => {
      const hit = target instanceof Element ? target.closest(controls) : null;
      if (hit) Object(window).noteHit(nameOf(hit));
    };
    addEventListener('click', note, { capture: true });
  });
  return async (target: Locator, isDone: Locator) => {
    await expect(async () => {
      await expect(target).toBeVisible();
      const name = await target.evaluate((node) => node.ariaLabel || node.textContent);
      const place = await target.boundingBox();
      // So long the thumb is on its way.
      await page.waitForTimeout(500);
      hits.length = 0;
      if (place) await page.touchscreen.tap(place.x + place.width / 2, place.y + place.height / 2);
      await expect(isDone).toBeVisible({ timeout: 5000 });
      expect(hits).toEqual([name]);
    }).toPass({ timeout: 60_000 });
  };
}

test('a technician’s morning with one thumb: on the clock, the van loaded, at the first job', async ({
  page,
}) => {
  const {
    id: business_id,
    members: [tom],
    jobs: [job],
  } = await createBusiness(sandbox, {
    members: [{ permissions: [...TECHNICIAN, 'estimates:read', 'warehouses:read', 'warehouses:write'] }],
    jobs: [{ title: 'Boiler service', scheduled_start: new Date().toISOString() }],
  });
  const vehicle = await insertRow(sandbox.db, 'vehicles', {
    business_id,
    name: 'Van 1',
    assigned_team_member_id: tom.id,
  });
  const place = { business_id, is_default: false };
  const store = await insertRow(sandbox.db, 'warehouses', { ...place, name: 'Store', is_default: true });
  await insertRow(sandbox.db, 'warehouses', { ...place, name: 'Van 1', vehicle_id: vehicle.id });
  for (const name of ['Valve', 'Pump']) {
    const { id } = await insertRow(sandbox.db, 'materials', { business_id, name, barcode: name });
    const stock = { business_id, warehouse_id: store.id, material_id: id, quantity_on_hand: 5 };
    await insertRow(sandbox.db, 'material_stock_locations', stock);
  }
  // Their own bar comes later than the usual one, and the day later than its clock.
  await sandbox.db.query('update team_members set mobile_tabs = $2 where id = $1', [
    tom.id,
    { tabs: ['dashboard', 'chat', 'jobs', 'schedule'] },
  ]);
  await sandbox.faults.add({ path: '/api/mobile/dashboard', userId: tom.userId, delay: 2000 });
  // A small phone, on which the bar of the pick list takes a third of the page.
  await page.setViewportSize({ width: 360, height: 640 });
  const tap = await oneThumb(page);
  await openAs(page, tom, '/');

  await tap(button(page, 'Start working day'), button(page, 'End working day'));
  await tap(page.getByRole('tab', { name: 'More' }), button(page, 'My van'));
  await tap(button(page, 'My van'), button(page, 'Load or unload'));
  await tap(button(page, 'Load or unload'), button(page, 'One more: Pump'));
  const code = page.getByRole('textbox', { name: 'Barcode', exact: true });
  for (const [place, name] of ['Valve', 'Pump'].entries()) {
    await tap(button(page, 'Scan a barcode'), code);
    await code.fill(name);
    await code.press('Enter');
    await expect(button(page, /^One more/)).toHaveCount(1);
    const tick = page.getByRole('checkbox', { name });
    await tap(button(page, `One more: ${name}`), tick);
    await tap(tick, page.getByText(`${place + 1} ticked off`));
  }
  await tap(button(page, 'Load the van').last(), page.getByText('2 moved'));

  await page.goto('/');
  await tap(button(page, /^Boiler service/), button(page, 'Clock in'));
  await tap(button(page, 'Clock in'), button(page, 'Leave job'));
  const running = 'select job_id from time_entries where team_member_id = $1 and clock_out is null';
  await expect.poll(() => sandbox.db.query(running, [tom.id])).toEqual([{ job_id: job.id }]);
});
