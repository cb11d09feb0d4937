import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { useSession } from './session';
import { useT } from './translation';

vi.mock('./session', () => ({ useSession: vi.fn() }));
const speak = (language: string) => vi.mocked(useSession, { partial: true }).mockReturnValue({ language });

test('screens keep the same translator until the language changes', () => {
  speak('de');
  const { result, rerender } = renderHook(() => useT());
  const german = result.current;
  rerender();
  expect(result.current).toBe(german);
  speak('fr');
  rerender();
  expect(result.current).not.toBe(german);
});
