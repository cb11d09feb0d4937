import { expect, type Page } from '@playwright/test';
import { insertRows } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { button, openAs, sandbox, test } from './support';

// The business is in London, and whoever books is on the other side of the world.
test.use({ timezoneId: 'Pacific/Auckland' });

async function describeWork(page: Page, search: string, title: string) {
  await button(page, 'Choose a customer').click();
  const sheet = page.getByRole('dialog');
  await sheet.getByPlaceholder('Name, phone or email').fill(search);
  await sheet.getByRole('button', { name: 'Grace Holloway' }).click();
  await page.getByRole('textbox', { name: 'What needs doing' }).fill(title);
}

/** What was booked, with the times as clocks in London show them, and their distance from universal time. */
const bookingsOf = (customer: { id: string }) =>
  sandbox.db.query<{ property_id: string; starts: string; ends: string; summer: boolean }>(
    `select *, to_char(scheduled_start at time zone 'Europe/London', 'HH24:MI') as starts,
       to_char(scheduled_end at time zone 'Europe/London', 'HH24:MI') as ends,
       scheduled_start at time zone 'Europe/London' <> scheduled_start at time zone 'UTC' as summer
     from jobs where customer_id = $1`,
    [customer.id],
  );

test('the office books a visit at the business’s time, and finds it in the list', async ({ page }) => {
  const { members, customer, property } = await createBusiness(sandbox, { jobs: [] });
  await openAs(page, members[0], '/jobs');
  await button(page, 'Book a job').click();
  await describeWork(page, '960147', 'Bleed the radiators');
  await page.getByRole('textbox', { name: 'Details' }).fill('The key is under the blue pot.');
  await button(page, /^Tomorrow/).click();
  await button(page, '16:30').click();
  await button(page, '2h').click();
  await button(page, 'Book job').click();

  await expect(page.getByText('Job booked')).toBeVisible();
  await button(page, 'Just me').click();
  await expect(button(page, /^Bleed the radiators.*Grace Holloway · Home/)).toBeVisible();
  expect(await bookingsOf(customer)).toMatchObject([
    {
      title: 'Bleed the radiators',
      description: 'The key is under the blue pot.',
      property_id: property.id,
      starts: '16:30',
      ends: '18:30',
    },
  ]);
});

test('a weekly visit to one of three sites keeps its hour when the clocks change', async ({ page }) => {
  const { members, customer } = await createBusiness(sandbox, { jobs: [] });
  const [flat] = await insertRows(sandbox.db, 'properties', [
    { customer_id: customer.id, label: 'Flat 2', address: { line1: '3 Quay Street', city: 'Whitford' } },
    { customer_id: customer.id, label: 'Workshop', address: { line1: '8 Quay Street', city: 'Whitford' } },
  ]);
  await openAs(page, members[0], '/job/new');
  await describeWork(page, 'grace', 'Check the boiler pressure');
  await button(page, /^Tomorrow/).click();
  await button(page, '09:00').click();
  await button(page, 'Weekly').click();
  // More weeks than summer or winter time ever lasts.
  for (let count = 4; count < 32; count++) await button(page, 'One booking more').click();
  await expect(page.getByText('32 bookings in total')).toBeVisible();
  await expect(button(page, 'Book job')).toBeDisabled();
  await button(page, /^Flat 2/).click();
  await button(page, 'Book job').click();

  await expect(page.getByText('32 visits booked')).toBeVisible();
  const visits = await bookingsOf(customer);
  expect(visits).toHaveLength(32);
  expect(new Set(visits.map((visit) => visit.summer))).toEqual(new Set([true, false]));
  for (const visit of visits) {
    expect(visit).toMatchObject({ property_id: flat?.id, starts: '09:00', ends: '10:00' });
  }
});
