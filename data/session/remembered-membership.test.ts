import 'fake-indexeddb/auto';
import { afterEach, expect, test, vi } from 'vitest';
import type { Membership } from '@/rules/membership';
import { forgetMembership, recallMembership, rememberMembership } from './remembered-membership';

const DAY = 24 * 60 * 60 * 1000;
afterEach(() => vi.useRealTimers());

test('a membership is remembered for its own user, for fourteen days', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: 0 });
  const membership: Membership = {
    businessId: 'b',
    teamMemberId: 't',
    role: 'technician',
    roleName: 'Technician',
    permissions: ['jobs:read'],
    widgetPermissions: null,
    fullName: 'Tom Reed',
  };
  await rememberMembership('tom', membership);
  vi.setSystemTime(14 * DAY);
  expect(await recallMembership('tom')).toEqual(membership);
  expect(await recallMembership('anna')).toBeNull();
  vi.setSystemTime(14 * DAY + 1);
  expect(await recallMembership('tom')).toBeNull();

  vi.setSystemTime(DAY);
  await forgetMembership();
  expect(await recallMembership('tom')).toBeNull();
});
