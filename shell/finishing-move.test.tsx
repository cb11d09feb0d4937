import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FinishingMove } from './finishing-move';

vi.mock('@/data/session', () => ({ useSession: () => ({ language: 'en' }) }));

const app = vi.hoisted(() => ({ held: false, published: false, downloaded: false, restarts: 0 }));
vi.mock('@/data/outbox', () => ({
  holdOutbox: (held: boolean) => {
    app.held = held;
  },
}));
vi.mock('@/platform/app-updates', () => ({
  updatesEnabled: true,
  useWaitingUpdate: () => app.downloaded,
  fetchUpdate: async () => app.published,
  restartApp: async () => {
    app.restarts += 1;
  },
}));

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  Object.assign(app, { held: false, published: false, downloaded: false, restarts: 0 });
});
afterEach(cleanup);

const open = () => act(async () => render(<FinishingMove />));

it('keeps the outbox back, and tries again when asked, until there is an update to restart on', async () => {
  const { unmount } = await open();
  expect([app.held, app.restarts]).toEqual([true, 0]);
  app.published = true;
  await act(async () => fireEvent.click(screen.getByRole('button', { name: 'Try again' })));
  expect([app.held, app.restarts]).toEqual([true, 1]);
  unmount();
  expect(app.held).toBe(false);
});

it('restarts on an update that had been downloaded before', async () => {
  app.downloaded = true;
  await open();
  expect(app.restarts).toBe(1);
});
