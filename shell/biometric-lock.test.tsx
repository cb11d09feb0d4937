import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { BiometricLock } from './biometric-lock';

vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));

const phone = vi.hoisted(() => ({
  ready: true,
  isOwner: false,
  asked: 0,
  setActive: (_active: boolean): void => undefined,
}));
vi.mock('@/platform/biometrics', () => ({
  biometricsReady: async () => phone.ready,
  confirmOwner: async () => {
    phone.asked += 1;
    return phone.isOwner;
  },
}));
vi.mock('@/platform/app-state', () => ({
  watchAppState: (listener: (active: boolean) => void) => {
    phone.setActive = listener;
    return () => undefined;
  },
}));

beforeEach(async () => {
  vi.useFakeTimers();
  Object.assign(phone, { ready: true, isOwner: false, asked: 0, setActive: () => undefined });
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const open = () => act(async () => void render(<BiometricLock />));
const pass = (seconds: number) => vi.advanceTimersByTime(seconds * 1000);
const setActive = (active: boolean) => act(async () => phone.setActive(active));
const isLocked = () => screen.queryByText('Locked') !== null;

it('locks after more than a minute away, counted from the first departure', async () => {
  await open();
  await setActive(false);
  pass(60);
  await setActive(true);
  expect(isLocked()).toBe(false);

  await setActive(false);
  pass(40);
  await setActive(false);
  pass(21);
  await setActive(true);
  expect(isLocked()).toBe(true);
  expect(phone.asked).toBe(1);
});

it('stays locked until the owner is confirmed, however long that takes', async () => {
  await open();
  await setActive(false);
  pass(61);
  await setActive(true);
  fireEvent.click(screen.getByRole('button', { name: 'Unlock' }));
  await act(async () => undefined);
  expect([isLocked(), phone.asked]).toEqual([true, 2]);

  // Asking for the PIN takes the app from the front.
  await setActive(false);
  pass(90);
  phone.isOwner = true;
  fireEvent.click(screen.getByRole('button', { name: 'Unlock' }));
  await act(async () => undefined);
  await setActive(true);
  await act(async () => pass(1));
  expect(isLocked()).toBe(false);
});

it('never locks a phone that could not tell its owner', async () => {
  phone.ready = false;
  await open();
  await setActive(false);
  pass(3600);
  await setActive(true);
  expect(isLocked()).toBe(false);
});
