import { afterEach, expect, test, vi } from 'vitest';
import { warrantyState } from './warranty';

afterEach(() => {
  vi.useRealTimers();
});

test.each([
  ['2026-03-01T00:00:00Z', '2026-05-31', 'ok', undefined],
  ['2026-03-01T00:00:00Z', '2026-05-30', 'soon', 90],
  ['2026-03-01T18:00:00Z', '2026-05-31', 'soon', 90],
  ['2026-03-01T00:00:00Z', '2026-03-02', 'soon', 1],
  ['2026-03-01T11:00:00Z', '2026-03-01', 'soon', 0],
  ['2026-03-01T13:00:00Z', '2026-03-01', 'expired', undefined],
])('at %s a warranty until %s is %s', (now, endDay, tone, count) => {
  vi.useFakeTimers({ now: new Date(now) });
  expect(warrantyState(endDay)).toMatchObject({ tone, ...(count !== undefined && { values: { count } }) });
});

test('a day that is none has no warranty', () => {
  for (const endDay of [null, '', '2026-13-01', 'next year']) expect(warrantyState(endDay)).toBeNull();
});
