import { DASHBOARD_PERMISSIONS } from '@/features/dashboard/permissions';
import type { MessageKey } from '@/i18n';
import type { PermissionKey } from '@/rules/permissions';
import type { IconName } from '@/ui';

export const NAV_GROUPS = ['Overview', 'Work', 'Sales', 'Inventory', 'Communication', 'Business'] as const;
export type NavGroup = (typeof NAV_GROUPS)[number];

export const NAV_GROUP_KEYS: Record<NavGroup, MessageKey> = {
  Overview: 'nav.groups.overview',
  Work: 'nav.groups.work',
  Sales: 'nav.groups.sales',
  Inventory: 'nav.groups.inventory',
  Communication: 'nav.groups.communication',
  Business: 'nav.groups.business',
};

/** The most places on the bar, the one of More included. */
export const MAX_TABS = 5;

interface ScreenRow {
  /** The tab's name, and its path after "/". */
  route: string;
  group: NavGroup;
  labelKey: MessageKey;
  icon: IconName;
  /** Any one of them opens the screen. */
  permissions: readonly PermissionKey[];
}

/** Every screen that can sit on the tab bar; their order is that of the default bar. */
export const SCREENS = [
  {
    route: 'dashboard',
    group: 'Overview',
    labelKey: 'nav.dashboard',
    icon: 'grid-outline',
    permissions: DASHBOARD_PERMISSIONS,
  },
  {
    route: 'jobs',
    group: 'Work',
    labelKey: 'nav.jobs',
    icon: 'briefcase-outline',
    permissions: ['jobs:read'],
  },
  {
    route: 'schedule',
    group: 'Work',
    labelKey: 'nav.schedule',
    icon: 'calendar-outline',
    permissions: ['jobs:read'],
  },
  {
    route: 'dispatch',
    group: 'Overview',
    labelKey: 'nav.dispatch',
    icon: 'map-outline',
    permissions: ['dispatch:read'],
  },
  {
    route: 'requests',
    group: 'Overview',
    labelKey: 'nav.requests',
    icon: 'file-tray-outline',
    permissions: ['requests:read'],
  },
  {
    route: 'customers',
    group: 'Work',
    labelKey: 'nav.customers',
    icon: 'people-outline',
    permissions: ['customers:read'],
  },
  {
    route: 'estimates',
    group: 'Sales',
    labelKey: 'nav.estimates',
    icon: 'document-text-outline',
    permissions: ['estimates:read'],
  },
  {
    route: 'invoices',
    group: 'Sales',
    labelKey: 'nav.invoices',
    icon: 'cash-outline',
    permissions: ['invoices:read'],
  },
  {
    route: 'chat',
    group: 'Communication',
    labelKey: 'nav.chat',
    icon: 'chatbubbles-outline',
    permissions: ['chat:access'],
  },
  {
    route: 'reports',
    group: 'Business',
    labelKey: 'nav.reports',
    icon: 'stats-chart-outline',
    permissions: ['reports:read'],
  },
] as const satisfies readonly ScreenRow[];

export type NavScreen = (typeof SCREENS)[number];

export const screensFor = (held: readonly string[]): NavScreen[] =>
  SCREENS.filter(({ permissions }) => permissions.some((permission) => held.includes(permission)));

export const canOpen = (held: readonly string[], route: string): boolean =>
  screensFor(held).some((screen) => screen.route === route);

/** Where "/" leads; null when the role opens none of the screens. */
export const resolveLandingScreen = (held: readonly string[]): NavScreen | null =>
  screensFor(held)[0] ?? null;

/** What the bar shows and what is left for More, by the member's own choice where one still holds. */
export function splitNavigation(held: readonly string[], chosen: readonly string[] | null, max = MAX_TABS) {
  const allowed = screensFor(held);
  const known = [...new Set(chosen)].flatMap(
    (route) => allowed.find((screen) => screen.route === route) ?? [],
  );
  const wanted = (known.length > 0 ? known : allowed).slice(0, max);
  // More needs a place of its own as soon as one screen is left over.
  const tabs = wanted.length === max && allowed.length > max ? wanted.slice(0, -1) : wanted;
  return { tabs, more: allowed.filter((screen) => !tabs.includes(screen)) };
}
