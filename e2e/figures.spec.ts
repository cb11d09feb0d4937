import { expect, type Page } from '@playwright/test';
import { fromDateTimeLocalValue, zonedToday } from '@/rules';
import { insertRow, insertRows } from '@/sandbox/rows';
import { apiOf, signIn as connect, createBusiness } from '@/sandbox/testing';
import { button, openAs, sandbox, test } from './support';

const ZONE = 'Europe/London';
const DAY = 86_400_000;

/** The line or tile in which a label stands with its figure. */
const figure = (page: Page, label: string | RegExp) =>
  page.getByText(label, { exact: true }).filter({ visible: true }).locator('..');

/** A day on which money came, went back and was given up, and somebody worked, rested and drove. */
async function createBusyFirm() {
  const today = zonedToday(ZONE);
  const at = (time: string) => fromDateTimeLocalValue(`${today}T${time}`, ZONE) ?? '';
  const unmanned = { source: 'booking', assigned_team_member_ids: [], scheduled_start: at('12:00') };
  const firm = await createBusiness(sandbox, {
    jobs: [
      { title: 'Dripping tap', ...unmanned },
      { title: 'Called off', ...unmanned, workflow_stage_key: 'cancelled' },
      { title: 'Done by the way', ...unmanned, workflow_stage_key: 'completed' },
    ],
  });
  const { id, members, customer } = firm;

  const ago = (days: number) => new Date(Date.now() - days * DAY).toISOString();
  const invoice = async (total: number, createdAt: string, dueAt: string) => {
    const row = await insertRow(sandbox.db, 'invoices', {
      business_id: id,
      customer_id: customer.id,
      status: 'sent',
      subtotal_cents: total * 100,
      tax_cents: 0,
      total_cents: total * 100,
      amount_paid: 0,
      created_at: createdAt,
      due_at: dueAt,
    });
    return `/invoices/${row.id}`;
  };
  const call = await apiOf(sandbox, await connect(sandbox, members[0]));
  const old = await invoice(600, ago(40), ago(10));
  await invoice(40, ago(50), ago(20));
  const fresh = await invoice(100, ago(0), ago(-14));
  await call('POST', `${old}/payments`, { amount: 250, method: 'bank_transfer' });
  await call('POST', `${old}/credit-notes`, { amount: 20 });
  await call('POST', `${fresh}/payments`, { amount: 100, method: 'cash' });
  const [cash] = await sandbox.db.query<{ id: string }>(
    `select id from invoice_payments where method = 'cash' and invoice_id = $1`,
    [fresh.slice('/invoices/'.length)],
  );
  await call('POST', `${fresh}/payments/${cash?.id}/refund`, { amount: 30 });

  const spent = (entry_type: 'work' | 'break' | 'travel', from: string, to: string | null) => ({
    business_id: id,
    team_member_id: members[0].id,
    entry_type,
    clock_in: at(from),
    clock_out: to && at(to),
  });
  await insertRows(sandbox.db, 'time_entries', [
    spent('work', '00:00', null),
    spent('work', '07:00', '11:00'),
    spent('break', '11:00', '11:45'),
    spent('travel', '11:45', '13:00'),
    spent('work', '13:00', '16:00'),
  ]);
  const widgets = ['revenueCollected', 'outstandingBalance', 'invoicesOverview', 'thisWeek'];
  await call('PUT', '/dashboard', { widgets: widgets.map((type) => ({ id: type, type })) });
  return firm;
}

const TRUTH = `select
  (select sum(case kind when 'payment' then amount when 'credit' then 0 else -amount end)
   from invoice_payments join invoices on invoices.id = invoice_id where business_id = $1
     and date_trunc('month', paid_at at time zone '${ZONE}') = date_trunc('month', now() at time zone '${ZONE}')
  )::float as collected,
  (select sum(total_cents / 100.0 - amount_paid) from invoices where business_id = $1)::float as owed,
  (select count(*) from invoices
   where business_id = $1 and due_at < now() and total_cents / 100.0 > amount_paid)::int as overdue,
  (select sum(extract(epoch from clock_out - clock_in)) / 3600 from time_entries
   where business_id = $1 and entry_type = 'work')::float as hours`;

test('after a busy day every page has the same figures, and they are those of the database', async ({
  page,
}) => {
  const { id, members } = await createBusyFirm();
  const [truth] = await sandbox.db.query(TRUTH, [id]);
  expect(truth).toEqual({ collected: 320, owed: 400, overdue: 2, hours: 7 });

  await openAs(page, members[0], '/dashboard');
  await expect(figure(page, 'Revenue collected').first()).toContainText('£320.00');
  await expect(figure(page, 'Outstanding balance').first()).toContainText('£400.00');
  await expect(figure(page, 'Overdue')).toHaveText('2Overdue');
  await expect(figure(page, 'Hours')).toHaveText('7Hours');

  await page.goto('/reports');
  await expect(figure(page, 'Collected')).toContainText('£320.00');
  await expect(figure(page, 'Invoiced')).toContainText('£100.00');
  await expect(figure(page, 'Still outstanding')).toContainText('£400.00');
  await expect(figure(page, 'Overdue')).toContainText('2 · £370.00');

  await page.goto('/invoices');
  await button(page, /^Status/).click();
  await page.getByText('Overdue', { exact: true }).last().click();
  await expect(page.getByText('2 invoices')).toBeVisible();

  await page.goto('/accounting');
  await expect(figure(page, /^Invoiced/)).toContainText('£100.00');
  await button(page, 'Labour').click();
  await expect(figure(page, 'Hours worked')).toContainText('7.0h');
  await page.goto('/timesheets');
  await expect(page.getByText(/^Worked: 7h/)).toBeVisible();
  await page.goto(`/team/${members[0].id}`);
  await expect(figure(page, 'Hours logged')).toContainText('7.0h');
  await expect(page.getByText('Break', { exact: true })).toBeVisible();
  await expect(page.getByText('Travel', { exact: true })).toBeVisible();

  await page.goto('/dispatch');
  await expect(figure(page, 'Today')).toHaveText('3Today');
  await expect(figure(page, 'Unassigned')).toHaveText('1Unassigned');
  await page.goto('/requests');
  await expect(button(page, /Dripping tap/)).toBeVisible();
  await expect(page.getByText(/Called off|Done by the way/)).toHaveCount(0);
});
