import { expect, type Page } from '@playwright/test';
import { connectSandbox, type TestMember } from '@/sandbox/testing';

/** The sandbox that all browser tests share. */
export const sandbox = connectSandbox(process.env.TAVREL_SANDBOX ?? '');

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
