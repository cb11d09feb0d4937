import { expect, it } from 'vitest';
import type { SessionContext } from '@/data/session';
import { isOpen, redirectFor } from './guard-rules';

type State = Parameters<typeof redirectFor>[0];

const session = { user: { id: 'u1' } } as SessionContext['session'];
const membership = { businessId: 'b1' } as SessionContext['membership'];

const signedOut: State = {
  loading: false,
  session: null,
  membership: null,
  problem: null,
  mfaPending: false,
};
const signedIn: State = { ...signedOut, session, membership };

it.each<[string, State, Record<string, string | null>]>([
  [
    'nobody moves while the session loads',
    { ...signedOut, loading: true },
    { '(signed-in)': null, job: null },
  ],
  [
    'signed out',
    signedOut,
    { 'sign-in': null, 'forgot-password': null, 'no-access': '/sign-in', job: '/sign-in', '': '/sign-in' },
  ],
  [
    'a second factor is pending, whatever else is known',
    { ...signedIn, mfaPending: true, problem: 'suspended' },
    { 'sign-in': null, 'forgot-password': '/sign-in', 'no-access': '/sign-in', job: '/sign-in' },
  ],
  [
    'no usable membership',
    { ...signedIn, membership: null, problem: 'unavailable' },
    { 'no-access': null, 'sign-in': '/no-access', job: '/no-access', '(signed-in)': '/no-access' },
  ],
  [
    'a member',
    signedIn,
    { 'sign-in': '/', 'no-access': '/', 'forgot-password': null, job: null, '(signed-in)': null, '': null },
  ],
  [
    'the membership is still being looked up after a sign-in',
    { ...signedIn, membership: null },
    { 'sign-in': null, 'no-access': null, job: null },
  ],
])('%s', (_case, state, expected) => {
  for (const [segment, target] of Object.entries(expected)) {
    expect(redirectFor(state, segment), `on "${segment}"`).toBe(target);
  }
});

it.each<[string, State, boolean]>([
  ['signed out', signedOut, false],
  ['a code is owed', { ...signedIn, mfaPending: true }, false],
  ['the business is suspended', { ...signedIn, membership: null, problem: 'suspended' }, false],
  ['the member is still being looked up', { ...signedIn, membership: null }, false],
  ['a member', signedIn, true],
])('a page behind a link: %s', (_case, state, open) => {
  expect(isOpen(state, 'job')).toBe(open);
  expect(isOpen(state, undefined)).toBe(open);
  expect(isOpen(state, 'sign-in')).toBe(true);
});
