import { act, cleanup, renderHook, waitFor } from '@testing-library/react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ThemeProvider, usePalette, useThemePreference } from './theme-choice';

vi.mock('@/data/session', () => ({ useSession: () => ({ brand: { accentHex: '#1d4ed8' } }) }));

const device = vi.hoisted(() => ({ scheme: 'light' }));
vi.mock('react-native', async (original) => ({
  ...(await original<typeof import('react-native')>()),
  useColorScheme: () => device.scheme,
}));

beforeEach(() => {
  localStorage.clear();
  device.scheme = 'light';
});
afterEach(cleanup);

const open = () =>
  renderHook(() => ({ ...useThemePreference(), palette: usePalette() }), { wrapper: ThemeProvider });

test('the device decides until the member does, and the choice outlives the app', async () => {
  const { result, rerender, unmount } = open();
  expect(result.current).toMatchObject({ choice: 'system', scheme: 'light' });
  device.scheme = 'dark';
  rerender();
  expect(result.current.palette).toMatchObject({ isDark: true, primary: '#1d4ed8' });
  act(() => result.current.setChoice('light'));
  expect(result.current.palette.isDark).toBe(false);
  unmount();

  const again = open().result;
  await waitFor(() => expect(again.current).toMatchObject({ choice: 'light', scheme: 'light' }));
});

test('a choice made before the saved one is read stands', async () => {
  localStorage.setItem('dorv.theme', 'dark');
  const { result } = open();
  act(() => result.current.setChoice('light'));
  await act(async () => undefined);
  expect(result.current.choice).toBe('light');
});

test('what is saved but no choice is ignored', async () => {
  localStorage.setItem('dorv.theme', 'sepia');
  const { result } = open();
  await act(async () => undefined);
  expect(result.current.choice).toBe('system');
});

test('a store that fails leaves the choice in memory and a warning', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const broken = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new Error('full');
  });
  const { result } = open();
  act(() => result.current.setChoice('dark'));
  await waitFor(() =>
    expect(warn).toHaveBeenCalledWith('[theme] could not save the theme', new Error('full')),
  );
  expect(result.current.scheme).toBe('dark');
  broken.mockRestore();
});
