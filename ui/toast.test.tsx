import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { CopyButton } from './copy-button';
import { lightPalette } from './theme/theme';
import { type ToastMessage, ToastProvider, useToast } from './toast';

vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const shown = () => screen.queryAllByRole('button').map((toast) => toast.textContent);

function openToasts() {
  const { result } = renderHook(useToast, { wrapper: ToastProvider });
  return (message: ToastMessage) => act(() => result.current.showToast(message));
}

test('toasts stand in the order they came and leave in it, six seconds each', () => {
  const showToast = openToasts();
  for (const title of ['one', 'two', 'three']) {
    showToast({ title, description: title === 'two' ? '' : '!' });
    act(() => vi.advanceTimersByTime(300));
  }
  expect(shown()).toEqual(['one!', 'two', 'three!']);
  fireEvent.click(screen.getByRole('button', { name: 'two' }));
  expect(shown()).toEqual(['one!', 'three!']);
  act(() => vi.advanceTimersByTime(5100));
  expect(shown()).toEqual(['three!']);
  act(() => vi.advanceTimersByTime(600));
  expect(shown()).toEqual([]);
});

test('where nothing can be copied, the member is told in their own words', async () => {
  render(<CopyButton palette={lightPalette} text="The pump is loud." />, { wrapper: ToastProvider });
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Copy' })));
  expect(shown()).toContain('CopySomething went wrong. Try again in a moment.');
});

test('there is no toast without its provider', () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined);
  expect(() => render(<Lost />)).toThrow('useToast must be used inside <ToastProvider>');
});

function Lost() {
  useToast();
  return null;
}
