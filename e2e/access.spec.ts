import { expect } from '@playwright/test';
import { insertRow } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';
import { button, fillInSignIn, findSignal, loseSignal, openAs, openTab, sandbox, test } from './support';

test('a suspended business keeps its people out until that is resolved', async ({ page }) => {
  const { id, members } = await createBusiness(sandbox, { business: { status: 'suspended' } });
  await page.goto('/');
  await fillInSignIn(page, members[0]);
  await expect(page.getByRole('heading', { name: 'This business is suspended' })).toBeVisible();
  await expect(page.getByRole('button')).toHaveText(['Sign out']);

  await sandbox.db.query(`update businesses set status = 'active' where id = $1`, [id]);
  await page.reload();
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('a link opens nothing while its member is not let in', async ({ page }) => {
  const { members, jobs } = await createBusiness(sandbox, { business: { status: 'suspended' } });
  const read: string[] = [];
  page.on('request', (request) => read.push(new URL(request.url()).pathname));
  await openAs(page, members[0], `/job/${jobs[0].id}`);
  await expect(page.getByRole('heading', { name: 'This business is suspended' })).toBeVisible();
  expect(read.filter((path) => /\/(jobs|job_notes)$/.test(path))).toEqual([]);
});

test('a new member waits for the invitation to be accepted, and then goes on', async ({ page }) => {
  const { members } = await createBusiness(sandbox);
  const setActive = (isActive: boolean) =>
    sandbox.db.query('update team_members set is_active = $1 where id = $2', [isActive, members[0].id]);

  await setActive(false);
  await page.goto('/');
  await fillInSignIn(page, members[0]);
  await expect(page.getByRole('heading', { name: 'You are not on a team yet' })).toBeVisible();

  await setActive(true);
  await button(page, 'Try again').click();
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('a phone that knows nobody yet says that it needs a signal, and goes on once it has one', async ({
  page,
}) => {
  const { members } = await createBusiness(sandbox);
  await loseSignal(page);
  await openAs(page, members[0]);
  await expect(page.getByRole('heading', { name: 'Could not reach the server' })).toBeVisible();

  await findSignal(page);
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('a session that was ended elsewhere leads back to sign-in, and leaves nothing to the next member', async ({
  page,
}) => {
  const first = await createBusiness(sandbox, { jobs: [{ title: 'Swap the old pump' }] });
  const next = await createBusiness(sandbox, { jobs: [{ title: 'Fit a new tap' }] });
  await openAs(page, first.members[0], '/jobs');
  await expect(page.getByText('Swap the old pump')).toBeVisible();

  await sandbox.faults.endSessions(first.members[0].userId);
  // Any read finds it out, and one may be under way already.
  await page.reload();
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeVisible();

  await fillInSignIn(page, next.members[0]);
  await openTab(page, 'Jobs');
  await expect(page.getByText('Fit a new tap')).toBeVisible();
  await expect(page.getByText('Swap the old pump')).toHaveCount(0);
});

test('a file that is picked as the session ends goes once its member has signed in again', async ({
  page,
}) => {
  const { members, jobs } = await createBusiness(sandbox);
  await page.clock.install();
  await openAs(page, members[0], `/job/${jobs[0].id}`);
  const picking = page.waitForEvent('filechooser');
  await page.getByRole('button', { name: 'File', exact: true }).click();
  const picker = await picking;
  await sandbox.faults.endSessions(members[0].userId);
  await picker.setFiles({ name: 'plan.pdf', mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') });
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeVisible();
  await page.clock.fastForward('01:00:00');
  await fillInSignIn(page, members[0]);
  const files = () => sandbox.db.query('select id from job_attachments where job_id = $1', [jobs[0].id]);
  await expect.poll(files).toHaveLength(1);
});

test('a right that is taken away closes its page in a phone in use, and never looks like zero', async ({
  page,
}) => {
  const { id, members, customer } = await createBusiness(sandbox, {
    members: [{ role: 'office', permissions: ['jobs:read', 'reports:read', 'invoices:read'] }],
  });
  const sums = { subtotal_cents: 12_000, tax_cents: 0, total_cents: 12_000 };
  await insertRow(sandbox.db, 'invoices', {
    business_id: id,
    customer_id: customer.id,
    status: 'sent',
    ...sums,
  });
  const allow = (...rights: string[]) =>
    sandbox.db.query(`update business_roles set permissions = $1 where business_id = $2`, [rights, id]);
  const reports = page.getByRole('tab', { name: 'Reports' });

  await page.clock.install();
  await openAs(page, members[0], '/reports');
  await expect(page.getByText('£120.00').first()).toBeVisible();
  const lookup = page.waitForResponse(/rest\/v1\/team_members\?.*is_active/);
  await openTab(page, 'Jobs');
  await page.clock.fastForward('00:05');
  await lookup;
  await page.evaluate(() => {
    const look = () => {
      const text = document.body.textContent;
      if (text.includes('£0.00') && !text.includes('£120.00'))
        throw new Error('It looked as if nothing was owed');
    };
    const watch = new MutationObserver(look);
    watch.observe(document.body, { childList: true, characterData: true, subtree: true });
    addEventListener('seen enough', () => watch.disconnect());
  });
  await allow('jobs:read');
  await page.clock.fastForward('00:05');
  await reports.click();
  await expect(page.getByText('kept to the people who read its figures')).toBeVisible();
  await expect(reports).toBeHidden();

  // From here on a figure may be zero in truth: nothing has been collected.
  await page.evaluate(() => dispatchEvent(new Event('seen enough')));
  await allow('jobs:read', 'reports:read', 'invoices:read');
  await page.clock.fastForward('00:05');
  await openTab(page, 'Jobs');
  await reports.click();
  await expect(page.getByText('£120.00').first()).toBeVisible();
});

test("who may not write in the business's mailbox writes with the phone's own mail program", async ({
  page,
}) => {
  const { members, customer } = await createBusiness(sandbox, { members: [{}, {}] });
  const [tom, priya] = members;
  await openAs(page, tom);
  for (const { path, email } of [
    { path: `/customer/${customer.id}`, email: customer.email },
    { path: `/team/${priya.id}`, email: priya.email },
  ]) {
    await page.goto(path);
    await expect(button(page, 'Email')).toBeEnabled();
    const opened = page.evaluate(
      () =>
        new Promise((resolve) => {
          HTMLAnchorElement.prototype.click = function () {
            resolve(this.href);
          };
        }),
    );
    await button(page, 'Email').click();
    expect(await opened).toBe(`mailto:${email}`);
  }
});

test('a phone fetches no job ahead for who may not see jobs', async ({ page }) => {
  const { members, customer } = await createBusiness(sandbox, {
    members: [{ permissions: ['customers:read'] }],
  });
  const read: string[] = [];
  page.on('request', (request) => read.push(new URL(request.url()).pathname));
  await openAs(page, members[0], '/customers');
  await expect(page.getByText(customer.full_name ?? '')).toBeVisible();
  await page.waitForLoadState('networkidle');
  expect(read.filter((path) => path.endsWith('/jobs'))).toEqual([]);
});
