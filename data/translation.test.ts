import { renderHook } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { setTranslationLanguage } from '@/i18n';
import { useSession } from './session';
import { inEnglish, useT } from './translation';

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

test.each([
  [undefined, 'Refresh all'],
  ['en-GB', 'Refresh all'],
  ['de', 'Aktualisieren'],
])('a sentence without a catalogue, for %s', (language, words) => {
  setTranslationLanguage(language);
  expect(inEnglish('Refresh all', 'Aktualisieren')).toBe(words);
});
