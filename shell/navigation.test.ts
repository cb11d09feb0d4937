import { describe, expect, it } from 'vitest';
import { ALL_PERMISSIONS } from '@/rules/permissions';
import { canOpen, resolveLandingScreen, splitNavigation } from './navigation';

const routes = (screens: readonly { route: string }[]) => screens.map(({ route }) => route).join(' ');

const everything = [...ALL_PERMISSIONS];
/** Opens exactly five screens: dashboard, jobs, schedule, customers and chat. */
const fieldLead = ['jobs:read', 'customers:read', 'chat:access'];

describe('the tab bar', () => {
  it.each([
    ['a technician needs no More', ['jobs:read'], null, 'dashboard jobs schedule', ''],
    [
      'a full role keeps the last place for More',
      everything,
      null,
      'dashboard jobs schedule dispatch',
      'requests customers estimates invoices chat reports',
    ],
    [
      'a short choice is shown whole, the rest goes under More',
      everything,
      ['chat', 'jobs'],
      'chat jobs',
      'dashboard schedule dispatch requests customers estimates invoices reports',
    ],
    [
      'the fifth chosen screen gives way to More',
      everything,
      ['reports', 'chat', 'jobs', 'invoices', 'requests'],
      'reports chat jobs invoices',
      'dashboard schedule dispatch requests customers estimates',
    ],
    [
      'five chosen screens that are all there are need no More',
      fieldLead,
      ['chat', 'customers', 'schedule', 'jobs', 'dashboard'],
      'chat customers schedule jobs dashboard',
      '',
    ],
    [
      'a choice that the role no longer covers is forgotten',
      ['jobs:read'],
      ['invoices', 'reports'],
      'dashboard jobs schedule',
      '',
    ],
    [
      'unknown and repeated routes are dropped',
      ['jobs:read'],
      ['jobs', 'fax', 'jobs'],
      'jobs',
      'dashboard schedule',
    ],
    ['a role without screens has no bar', ['settings:manage'], ['jobs'], '', ''],
  ])('%s', (_case, permissions, chosen, tabs, more) => {
    const split = splitNavigation(permissions, chosen);
    expect({ tabs: routes(split.tabs), more: routes(split.more) }).toEqual({ tabs, more });
  });
});

it('lands on the first screen that the role opens', () => {
  const landing = (...held: string[]) => resolveLandingScreen(held)?.route ?? null;
  expect(landing('requests:read', 'dispatch:read')).toBe('dispatch');
  expect(landing('invoices:read')).toBe('dashboard');
  expect(landing('settings:manage')).toBeNull();
});

it('a role opens the screens of its permissions, and no path outside the model', () => {
  const asked = ['chat', 'invoices', 'settings'].map((route) => canOpen(fieldLead, route));
  expect(asked).toEqual([true, false, false]);
});
