// @vitest-environment node
import { expect, test, vi } from 'vitest';
import { startApp } from '@/data/test-app';
import { insertRow, insertRows } from '@/sandbox/rows';
import { createBusiness } from '@/sandbox/testing';

const { sandbox, signIn } = await startApp();
const { useMarkAllNotificationsRead, useNotifications, useUnreadNotificationCount } = await import(
  './notifications'
);
const { ageOf } = await import('./age');

test('what came after the list was read stays new when all are marked read', async () => {
  const { id: business_id, members } = await createBusiness(sandbox, { jobs: [] });
  const notice = { business_id, user_id: members[0].userId, type: 'job_assigned', title: 'A job for you' };
  await insertRows(sandbox.db, 'notifications', [notice, notice]);
  const { run } = await signIn(members[0]);
  const page = run(() => ({
    entries: useNotifications().data,
    unread: useUnreadNotificationCount(),
    markAll: useMarkAllNotificationsRead().mutateAsync,
  }));
  await vi.waitFor(() => expect(page.current.unread).toBe(2));

  const late = await insertRow(sandbox.db, 'notifications', { ...notice, title: 'Another one' });
  await page.current.markAll(page.current.entries?.[0]?.createdAt ?? '');
  await vi.waitFor(() => expect(page.current.entries?.[0]).toMatchObject({ id: late.id, readAt: null }));
  expect(page.current.unread).toBe(1);
});

test.each([
  [-3, 'now'],
  [0.4, 'now'],
  [59, '59m'],
  [89, '1h'],
  [90, '2h'],
  [23 * 60 + 30, '1d'],
  [6.5 * 24 * 60 - 31, '6d'],
  // Its day, however the device writes one.
  [6.5 * 24 * 60, '26'],
])('after %s minutes an entry reads "%s"', (minutes, label) => {
  const now = Date.parse('2027-01-01T12:00:00Z');
  expect(ageOf(new Date(now - minutes * 60_000).toISOString(), now)).toContain(label);
});
