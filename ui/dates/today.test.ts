import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import { useToday } from './today';

afterEach(() => void vi.useRealTimers());

test('a screen that stays open over New Year’s Eve follows the clocks of the business', async () => {
  vi.useFakeTimers({ now: new Date('2026-12-31T22:59:30Z') });
  const { result } = renderHook(() => [useToday('Europe/Berlin'), useToday('America/New_York')]);
  expect(result.current).toEqual(['2026-12-31', '2026-12-31']);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  expect(result.current).toEqual(['2027-01-01', '2026-12-31']);
});
