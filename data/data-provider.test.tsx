import 'fake-indexeddb/auto';
import { dehydrate, focusManager, useQuery } from '@tanstack/react-query';
import { act, cleanup, render, screen } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { writeJson } from './file-store';
import { drainNow, drainOutbox } from './outbox';
import { outbox } from './outbox/store';
import { createQueryClient } from './reading/query-client';

vi.mock('./outbox', { spy: true });
vi.mock('./reading/live-changes', () => ({ useLiveUpdates: () => undefined }));

afterEach(cleanup);

const fetchNotes = vi.fn(async () => ['From the office']);

function Notes() {
  const { data } = useQuery({ queryKey: ['job-notes', 'j1'], queryFn: fetchNotes });
  return <p>{data?.join() ?? 'Waiting'}</p>;
}

test('the first thing drawn is what the phone remembers; a sent write refreshes it', async () => {
  const before = createQueryClient();
  before.setQueryData(['job-notes', 'j1'], ['From the phone']);
  await writeJson('query-cache', { version: 2, savedAt: Date.now(), state: dehydrate(before) });
  const { DataProvider } = await import('./data-provider');

  const office = Promise.withResolvers<string[]>();
  fetchNotes.mockReturnValueOnce(office.promise);
  const { container } = render(
    <DataProvider>
      <Notes />
    </DataProvider>,
  );
  expect(container.innerHTML).toBe('');
  const drawn = await screen.findByText(/./);
  expect(drawn.textContent).toBe('From the phone');
  office.resolve(['From the office']);
  await screen.findByText('From the office');

  fetchNotes.mockClear();
  await act(async () => {
    for (let sent = 0; sent < 50; sent++) outbox.invalidate?.([['job-notes', 'j1']]);
    await vi.waitFor(() => expect(fetchNotes).toHaveBeenCalledTimes(2));
  });
});

test('the outbox is sent when the signal returns and when the app comes to the front', async () => {
  const { DataProvider } = await import('./data-provider');
  render(
    <DataProvider>
      <p>Ready</p>
    </DataProvider>,
  );
  await screen.findByText('Ready');
  const online = vi.spyOn(navigator, 'onLine', 'get');
  const become = (isOnline: boolean) => {
    online.mockReturnValue(isOnline);
    window.dispatchEvent(new Event(isOnline ? 'online' : 'offline'));
  };
  // The app begins to watch the network a moment after it has drawn.
  await vi.waitFor(() => {
    become(false);
    become(true);
    expect(drainNow).toHaveBeenCalledTimes(1);
  });
  become(true);
  expect(drainNow).toHaveBeenCalledTimes(1);

  const visibility = vi.spyOn(document, 'visibilityState', 'get');
  const show = (state: DocumentVisibilityState) => {
    visibility.mockReturnValue(state);
    document.dispatchEvent(new Event('visibilitychange', { bubbles: true }));
  };
  show('hidden');
  expect(focusManager.isFocused()).toBe(false);
  show('visible');
  expect(focusManager.isFocused()).toBe(true);
  expect(drainOutbox).toHaveBeenCalledTimes(1);
});
