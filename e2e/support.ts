import { test as base, expect, type Page } from '@playwright/test';
import { connectSandbox, type TestMember, type TestSandbox } from '@/sandbox/testing';

/** What every browser test starts from: the sandbox that all share, and the app's address. */
export const test = base.extend<{ sandbox: TestSandbox }>({
  baseURL: async ({}, use) => use(process.env.TAVREL_APP),
  sandbox: async ({}, use) => use(connectSandbox(process.env.TAVREL_SANDBOX ?? '')),
});
export { expect };

/** Signs a member in by the form, as they would, and waits for their first screen. */
export async function signIn(page: Page, { email, password }: Pick<TestMember, 'email' | 'password'>) {
  await page.goto('/');
  await page.getByRole('textbox', { name: 'Email' }).fill(email);
  await page.getByRole('textbox', { name: 'Password' }).fill(password);
  await page.getByRole('button', { name: 'Sign in' }).click();
  await expect(page.getByRole('tablist')).toBeVisible();
}

export const loseSignal = (page: Page) => page.context().setOffline(true);
export const findSignal = (page: Page) => page.context().setOffline(false);
