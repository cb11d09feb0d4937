import { QueryClient, QueryClientProvider, useMutation } from '@tanstack/react-query';
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, test, vi } from 'vitest';
import { tellRefused } from '@/data/outbox/refusals';
import { ToastProvider } from '@/ui';
import { useLateRefusals } from './late-refusals';

vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));

afterEach(cleanup);

const label = {
  labelKey: 'mobile.queueLabel.note',
  labelValues: { preview: 'Key is under the mat' },
} as const;

function Page({ write }: { write: () => Promise<void> }) {
  const note = useMutation({ mutationFn: write });
  return (
    <button type="button" onClick={() => note.mutate()}>
      {note.error?.message ?? 'Add note'}
    </button>
  );
}

function Frame({ children }: { children: ReactNode }) {
  useLateRefusals();
  return children;
}

test.each([
  ['left', true, 1],
  ['still open', false, 0],
])('a refusal is told by a toast when its page is %s', async (_, isLeft, toasts) => {
  const client = new QueryClient();
  const office = Promise.withResolvers<void>();
  const app = (isOpen: boolean) => (
    <QueryClientProvider client={client}>
      <ToastProvider>
        <Frame>{isOpen && <Page write={() => office.promise} />}</Frame>
      </ToastProvider>
    </QueryClientProvider>
  );
  const { rerender } = render(app(true));
  fireEvent.click(screen.getByText('Add note'));
  if (isLeft) rerender(app(false));
  await act(async () => office.reject(tellRefused(new Error('You are not on this job.'), label)));
  expect(await screen.findByText('You are not on this job.')).toBeTruthy();
  expect(screen.queryAllByText('Note: Key is under the mat')).toHaveLength(toasts);
});
