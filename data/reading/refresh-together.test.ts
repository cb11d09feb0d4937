import { QueryClient, QueryObserver } from '@tanstack/react-query';
import { expect, test, vi } from 'vitest';
import { refreshTogether } from './refresh-together';

test('steady news over a slow line: each read ends, and the last one knows all', async () => {
  vi.useFakeTimers();
  const client = new QueryClient();
  let stored = 0;
  let reads = 0;
  const list = new QueryObserver(client, {
    queryKey: ['jobs'],
    queryFn: async () => {
      reads += 1;
      const answer = stored;
      await new Promise((resolve) => setTimeout(resolve, 1000));
      return answer;
    },
  });
  const leave = list.subscribe(() => undefined);

  while (stored < 50) {
    stored += 1;
    refreshTogether(client, [['jobs']]);
    await vi.advanceTimersByTimeAsync(100);
  }
  expect(list.getCurrentResult().data).toBeGreaterThan(30);
  await vi.advanceTimersByTimeAsync(5000);
  expect(list.getCurrentResult().data).toBe(50);
  expect(reads).toBeLessThan(8);
  leave();
  client.clear();
  vi.useRealTimers();
});
