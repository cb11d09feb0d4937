import { expect } from '@playwright/test';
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

  // A browser has the button "Refresh" where a phone is pulled.
  await setActive(false);
  await page.reload();
  await expect(page.getByRole('heading', { name: 'You are not on a team yet' })).toBeVisible();
  await setActive(true);
  await button(page, 'Refresh').click();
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
