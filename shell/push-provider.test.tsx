import 'fake-indexeddb/auto';
import { act, cleanup, render } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { PushProvider } from './push-provider';

const [FIRST, SECOND] = ['11111111-1111-4111-8111-111111111111', '22222222-2222-4222-8222-222222222222'];

const app = vi.hoisted(() => ({
  session: {},
  segments: [] as string[],
  opened: [] as string[],
  registered: 0,
  launch: null as object | null,
  tap: (_tap: object): void => undefined,
}));
const router = vi.hoisted(() => ({ navigate: (route: string) => void app.opened.push(route) }));
vi.mock('expo-router', () => ({ useRouter: () => router, useSegments: () => app.segments }));
vi.mock('@/data/session', () => ({ useSession: () => app.session }));
vi.mock('@/data/push-device', () => ({
  registerThisDevice: async () => {
    app.registered += 1;
    return { status: 'denied' };
  },
  leaveOldAddress: async () => undefined,
}));
vi.mock('@/platform/notification-taps', () => ({
  showNotificationsInFront: () => undefined,
  takeLaunchTap: () => app.launch,
  watchNotificationTaps: (listener: (tap: object) => void) => {
    app.tap = listener;
    return () => undefined;
  },
}));

const tapOn = (url: string) => ({ id: url, data: { url } });

const signedOut = { loading: false, session: null, membership: null };
const memberOf = (user: string) => ({
  loading: false,
  session: { user: { id: user } },
  membership: { businessId: 'b1' },
});

beforeEach(() => {
  Object.assign(app, { session: signedOut, segments: ['sign-in'], opened: [], registered: 0, launch: null });
});
afterEach(cleanup);

function open() {
  const { rerender } = render(<PushProvider>app</PushProvider>);
  return (session: object, ...segments: string[]) => {
    Object.assign(app, { session, segments });
    rerender(<PushProvider>app</PushProvider>);
  };
}

it('keeps the last tap until a member is there to see it, and opens it once', () => {
  app.launch = tapOn(`/jobs/${FIRST}`);
  const become = open();
  act(() => app.tap(tapOn(`/chat/${SECOND}`)));
  act(() => app.tap(tapOn('nowhere')));
  become({ ...memberOf('anna'), membership: null }, 'sign-in');
  // From the sign-in by way of "/" to the first screen: only that one stays.
  become(memberOf('anna'), 'sign-in');
  become(memberOf('anna'));
  expect(app.opened).toEqual([]);
  become(memberOf('anna'), '(signed-in)', 'dashboard');
  become(memberOf('anna'), 'message', '[channelId]');
  expect(app.opened).toEqual([`/message/${SECOND}`]);
});

it('registers the phone once for each member who signs in', () => {
  const become = open();
  expect(app.registered).toBe(0);
  become(memberOf('anna'));
  become(memberOf('anna'));
  expect(app.registered).toBe(1);
  become(signedOut);
  become(memberOf('anna'));
  become(memberOf('tom'));
  expect(app.registered).toBe(3);
});
