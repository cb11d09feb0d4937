import { expect } from '@playwright/test';
import { enrolAuthenticator, giveBackupCodes } from '@/sandbox/accounts';
import { AUTHENTICATOR_KEY, PASSWORD } from '@/sandbox/sample';
import { createBusiness } from '@/sandbox/testing';
import { totpCode } from '@/sandbox/totp';
import { button, fillInSignIn, findSignal, leaveUnsent, loseSignal, sandbox, test } from './support';

/** What each role of the sample business finds along the bottom of its first screen. */
const ROLES = [
  { who: 'helen', role: 'owner', tabs: ['Dashboard', 'Jobs', 'Schedule', 'Dispatch', 'More'] },
  { who: 'joanne', role: 'office manager', tabs: ['Dashboard', 'Jobs', 'Schedule', 'Dispatch', 'More'] },
  { who: 'sam', role: 'office', tabs: ['Dispatch', 'Requests', 'Jobs', 'Customers', 'More'] },
  { who: 'tom', role: 'lead technician', tabs: ['Dashboard', 'Jobs', 'Schedule', 'Customers', 'More'] },
  { who: 'priya', role: 'technician', tabs: ['Dashboard', 'Jobs', 'Schedule', 'Customers', 'Chat'] },
  { who: 'jamie', role: 'apprentice', tabs: ['Dashboard', 'Jobs', 'Schedule'] },
];

for (const { who, role, tabs } of ROLES) {
  test(`the ${role} signs in and finds the tabs of the role`, async ({ page }) => {
    await page.goto('/');
    await fillInSignIn(page, { email: `${who}@larkmoor.example`, password: PASSWORD });
    if (who === 'joanne') {
      await page.getByRole('textbox', { name: 'Authenticator code' }).fill(totpCode(AUTHENTICATOR_KEY));
      await page.keyboard.press('Enter');
    }
    await expect(page).toHaveURL('/dashboard');
    await expect(page.getByRole('tab')).toHaveText(tabs.map((tab) => new RegExp(`${tab}$`)));
  });
}

test('a role without any screen is told so, and can leave', async ({ page }) => {
  await page.goto('/');
  await fillInSignIn(page, { email: 'derek@larkmoor.example', password: PASSWORD });
  await expect(page.getByRole('heading', { name: 'Nothing here for your role yet' })).toBeVisible();
  await expect(page.getByText('Your role (Yard)')).toBeVisible();
  await button(page, 'Sign out').click();
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeVisible();
});

test('whoever does not get in learns why, and gets in once that has passed', async ({ page }) => {
  const { members } = await createBusiness(sandbox);
  const [anna] = members;
  const submit = button(page, 'Sign in');
  const alert = page.getByRole('alert');

  await page.goto('/');
  await expect(submit).toBeDisabled();
  await loseSignal(page);
  await fillInSignIn(page, { ...anna, password: 'cold-boiler' });
  await expect(alert).toContainText('Could not reach the server.');

  await findSignal(page);
  await submit.click();
  await expect(alert).toContainText('That email and password do not match.');

  await page.route('**/auth/v1/token*', (route) => route.fulfill({ status: 503 }), { times: 1 });
  await page.getByRole('textbox', { name: 'Password' }).fill(anna.password);
  await submit.click();
  await expect(alert).toContainText('Could not reach the server.');

  await submit.click();
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('a backup code lets a member in whose phone with the authenticator is lost', async ({ page }) => {
  const { members } = await createBusiness(sandbox);
  const [anna] = members;
  await enrolAuthenticator(sandbox.db, anna.userId);
  const [code = ''] = await giveBackupCodes(sandbox.db, anna.userId);

  await page.goto('/');
  await fillInSignIn(page, anna);
  await page.getByRole('textbox', { name: 'Authenticator code' }).fill('000000');
  await button(page, 'Continue').click();
  await expect(page.getByRole('alert')).toContainText('That code did not work.');

  await button(page, "I can't use my authenticator app").click();
  await expect(page.getByRole('alert')).toBeHidden();
  const field = page.getByRole('textbox', { name: 'Backup code' });
  await field.fill('ABCDE-23456');
  await button(page, 'Use backup code').click();
  await expect(page.getByRole('alert')).toContainText('wrong or has been used already');

  await field.fill(`${code.slice(0, 5).toLowerCase()}-${code.slice(5)}`);
  await button(page, 'Use backup code').click();
  await expect(page.getByRole('tablist')).toBeVisible();
});

test('whoever has no code can leave, and is told when the sign-in lapses meanwhile', async ({ page }) => {
  const { id, members, jobs } = await createBusiness(sandbox);
  const [anna] = members;
  const secret = await enrolAuthenticator(sandbox.db, anna.userId);
  const code = page.getByRole('textbox', { name: 'Authenticator code' });

  const signInWithPassword = async () => {
    // The app's own request after a sign-in would notice the lapse before the member does.
    const versionAsked = page.waitForResponse(
      (answer) => answer.url().endsWith('/api/mobile/version') && answer.request().method() === 'POST',
    );
    await fillInSignIn(page, anna);
    await expect(code).toBeVisible();
    await versionAsked;
  };

  await page.goto('/');
  const payload = { jobId: jobs[0].id, stageKey: 'travelling' };
  await leaveUnsent(page, id, anna, [{ kind: 'job-stage', payload, status: 'queued' }]);
  await page.reload();
  await signInWithPassword();
  await button(page, 'Sign out').click();
  await expect(page.getByText('1 change has not reached the office yet.')).toBeVisible();
  await button(page, 'Sign out anyway').click();
  await signInWithPassword();
  await sandbox.faults.endSessions(anna.userId);
  await code.fill(totpCode(secret));
  await page.keyboard.press('Enter');
  await expect(page.getByRole('alert')).toContainText('Your sign-in has expired.');
  await expect(page.getByRole('textbox', { name: 'Password' })).toBeVisible();
});

test('a forgotten password: the link is sent once there is a signal, and nobody learns who has an account', async ({
  page,
}) => {
  const { members } = await createBusiness(sandbox);
  const [anna] = members;
  const askFor = async (email: string) => {
    await page.getByRole('link', { name: 'Forgot password?' }).click();
    // The sign-in page below has such a field too, until it is covered.
    await expect(page.getByRole('heading', { name: 'Reset your password' })).toBeVisible();
    await page.getByRole('textbox', { name: 'Email' }).fill(email);
    await button(page, 'Send reset link').click();
  };
  const sent = page.getByText("If an account exists for that email, we've sent a password reset link.");

  await page.goto('/');
  await askFor('nobody@nowhere.example');
  await expect(sent).toBeVisible();
  await button(page, 'Back to sign in').click();

  await loseSignal(page);
  await askFor(anna.email);
  await expect(page.getByRole('alert')).toContainText('Could not reach the server.');
  await findSignal(page);
  await button(page, 'Send reset link').click();
  await expect(sent).toBeVisible();

  const resets = await sandbox.db.query('select redirect_to from auth.password_resets where user_id = $1', [
    anna.userId,
  ]);
  expect(resets).toEqual([{ redirect_to: `${sandbox.url}/auth/callback?next=%2Fset-password` }]);
});
