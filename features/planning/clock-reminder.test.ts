import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useClockReminder } from './clock-reminder';
import type { OpenTimeEntry } from './time-clock';

const shade = vi.hoisted(() => ({ notice: undefined as { title: string; body: string } | undefined }));
vi.mock('@/platform/notifications', () => ({
  notificationPermission: () =>
    new Promise((answer) => setTimeout(answer, 20, { granted: true, canAsk: false })),
}));
vi.mock('@/platform/sticky-notice', () => ({
  async showStickyNotice(notice: typeof shade.notice) {
    shade.notice = notice;
  },
  async clearStickyNotice() {
    shade.notice = undefined;
  },
}));

test('the notice follows the clock, and never outlives it', async () => {
  const working: OpenTimeEntry = {
    id: 'e1',
    clockIn: '2026-03-02T08:05:00',
    jobId: 'j1',
    entryType: 'work',
    jobTitle: 'Boiler repair',
    jobNumber: 12,
  };
  const { rerender } = renderHook<void, OpenTimeEntry | null>(useClockReminder, { initialProps: working });
  await vi.waitFor(() => expect(shade.notice?.title).toBe('You are on the clock'));
  expect(shade.notice?.body).toMatch(/^Boiler repair · since 0?8:05/);

  vi.useFakeTimers();
  rerender({ ...working, entryType: 'break' });
  rerender(null);
  await vi.runAllTimersAsync();
  vi.useRealTimers();
  expect(shade.notice).toBeUndefined();
});
