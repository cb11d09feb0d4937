import 'fake-indexeddb/auto';
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { type ReactNode, useState } from 'react';
import { expect, test, vi } from 'vitest';
import { useWrite } from '@/data/sending/use-write';
import { ToastProvider } from '@/ui';
import { timesToSend, useTimesForm } from './hand-entered-times';

vi.mock('expo-router', () => ({ useIsFocused: () => true }));
vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));

const App = ({ children }: { children: ReactNode }) => (
  <QueryClientProvider client={useState(() => new QueryClient())[0]}>
    <ToastProvider>{children}</ToastProvider>
  </QueryClientProvider>
);

const write = vi.fn(async (_hours: ReturnType<typeof timesToSend>) => null);

const openPage = () =>
  renderHook(
    () => {
      const add = useWrite({ write, changes: 'member-time', place: 'member-time:1' });
      return useTimesForm(add, 'Europe/London', { jobId: '' });
    },
    { wrapper: App },
  ).result;

test('hours outlive the page on which they were chosen, and those that follow begin like the last', async () => {
  const times = { day: '2026-07-02', start: 9 * 60, end: 12 * 60 };
  const first = openPage();
  act(() => first.current.open());
  act(() => first.current.change({ times, jobId: 'boiler' }));
  cleanup();

  const form = openPage();
  act(() => form.current.open());
  expect(form.current.entry).toEqual({ times, jobId: 'boiler' });
  act(() => form.current.submit.send(timesToSend(times)));
  await waitFor(() => expect(form.current.isOpen).toBe(false));
  expect(write).toHaveBeenCalledWith({ clockInLocal: '2026-07-02T09:00', clockOutLocal: '2026-07-02T12:00' });
  expect(form.current.entry).toEqual({ times: { ...times, end: null }, jobId: 'boiler' });
});
