/**
 * Defines the permission keys of the people who run the service, and the checks made against them.
 * The grouped catalogue is the one source: the key type and the flat list are both derived from
 * it, while the support list is a subset kept by hand. A stored list holds unknown values, so
 * parsing reduces it to catalogue keys first; the check then looks for one exact key, and the
 * assertion turns a failed check into an error.
 */
interface PlatformPermissionGroup {
  label: string;
  description?: string;
  /**
   * Keys are plain strings here. The catalogue is checked against this shape with `satisfies`,
   * which does not widen it, so its literal keys survive for the key type.
   */
  permissions: readonly { key: string; label: string }[];
}

/** What the people who run the service may do, as their role editor shows it. Businesses have keys of their own. */
export const PLATFORM_PERMISSION_GROUPS = [
  {
    label: 'Businesses',
    description: 'Tenant records. Suspend and delete are separated because they are not equally recoverable.',
    permissions: [
      { key: 'platform:businesses:read', label: 'View businesses' },
      { key: 'platform:businesses:suspend', label: 'Suspend and reactivate a business' },
      { key: 'platform:businesses:delete', label: 'Delete a business permanently' },
      { key: 'platform:businesses:impersonate', label: 'Log in as a business owner (read-only)' },
      { key: 'platform:businesses:impersonateWrite', label: 'Log in as a business owner with write access' },
      { key: 'platform:businesses:export', label: "Export a business's data" },
    ],
  },
  {
    label: 'Users',
    permissions: [
      { key: 'platform:users:read', label: 'View business owners' },
      { key: 'platform:users:write', label: 'Deactivate and reactivate owners' },
    ],
  },
  {
    label: 'Expenses & accounting',
    description:
      "The company's own books, not the tenants'. Reading this is reading what the business earns and what it pays people.",
    permissions: [
      { key: 'platform:accounting:read', label: 'View expenses, profit and the VAT position' },
      { key: 'platform:accounting:write', label: 'Record and edit expenses' },
    ],
  },
  {
    label: 'Support',
    permissions: [
      { key: 'platform:support:read', label: 'Read support tickets' },
      { key: 'platform:support:respond', label: 'Respond to and close tickets' },
    ],
  },
  {
    label: 'Operations',
    permissions: [
      { key: 'platform:errorLogs:read', label: 'View error logs' },
      { key: 'platform:queue:read', label: 'View the job queue' },
      { key: 'platform:queue:retry', label: 'Retry failed jobs' },
      { key: 'platform:crons:read', label: 'View scheduled tasks' },
      { key: 'platform:crons:write', label: 'Change schedules and run a task now' },
      { key: 'platform:webhooks:read', label: 'View Stripe webhooks' },
      { key: 'platform:featureFlags:write', label: 'Manage feature flags' },
      { key: 'platform:trades:manage', label: 'Create and edit trade presets' },
      { key: 'platform:maintenance:write', label: 'Put apps into maintenance mode' },
      { key: 'platform:mobileReleases:write', label: 'Publish Android app releases' },
      { key: 'platform:emailSettings:write', label: 'Change the platform SMTP server' },
    ],
  },
  {
    label: 'Insights',
    permissions: [
      { key: 'platform:analytics:read', label: 'View analytics' },
      { key: 'platform:health:read', label: 'View the health dashboard' },
      { key: 'platform:retention:read', label: 'View retention & storage' },
      { key: 'platform:activity:read', label: 'View the admin activity log' },
    ],
  },
  {
    label: 'Staff & payroll',
    description: 'Everyone can always view and edit their own profile and submit their own hours.',
    permissions: [
      { key: 'platform:staff:read', label: 'View other staff profiles' },
      { key: 'platform:staff:write', label: 'Add and edit staff, and assign roles' },
      { key: 'platform:roles:manage', label: 'Create and edit roles' },
      { key: 'platform:timesheets:submit', label: 'Submit own timesheets' },
      { key: 'platform:timesheets:approve', label: "Approve other people's timesheets" },
      { key: 'platform:payroll:read', label: 'View individual pay rates and what each person earned' },
    ],
  },
  {
    label: 'Announcements',
    description:
      'Composing and sending are separate: writing a broadcast is not the same act as putting it in front of every customer.',
    permissions: [
      { key: 'platform:announcements:write', label: 'Write and edit announcements' },
      { key: 'platform:announcements:send', label: 'Send announcements to businesses' },
    ],
  },
  {
    label: 'Platform settings',
    permissions: [
      { key: 'platform:settings:manage', label: 'Change legal details and Stripe platform keys' },
    ],
  },
] as const satisfies readonly PlatformPermissionGroup[];

/**
 * Indexing by number, first the groups and then their permissions, gives a union of the literal
 * keys. A key removed from the catalogue makes typed uses of it, such as in the support list, fail
 * to compile.
 */
export type PlatformPermissionKey = (typeof PLATFORM_PERMISSION_GROUPS)[number]['permissions'][number]['key'];

/**
 * Built once when the module loads, in catalogue order. Parsing searches this list, so a new
 * catalogue key is accepted from storage without a further change.
 */
export const ALL_PLATFORM_PERMISSIONS: readonly PlatformPermissionKey[] = PLATFORM_PERMISSION_GROUPS.flatMap(
  (group) => group.permissions.map(({ key }) => key),
);

/**
 * A new catalogue key does not get in here by itself. The list holds read keys plus two others,
 * for responding to tickets and submitting own timesheets; the read keys for accounting, staff and
 * payroll are left out.
 */
export const SUPPORT_PLATFORM_PERMISSIONS: readonly PlatformPermissionKey[] = [
  'platform:businesses:read',
  'platform:users:read',
  'platform:support:read',
  'platform:support:respond',
  'platform:errorLogs:read',
  'platform:queue:read',
  'platform:crons:read',
  'platform:webhooks:read',
  'platform:analytics:read',
  'platform:health:read',
  'platform:retention:read',
  'platform:activity:read',
  'platform:timesheets:submit',
];

/**
 * Keys do not imply one another: a list with only `platform:crons:write` fails the check for
 * `platform:crons:read`. The list may hold any strings, and an unknown one matches nothing, but a
 * misspelt literal for `key` does not compile. An empty list gives false.
 */
export function platformRoleHasPermission(
  permissions: readonly string[],
  key: PlatformPermissionKey,
): boolean {
  return permissions.includes(key);
}

/**
 * Returns nothing when the key is held, so it has to be called before the work that it guards. The
 * message names the key that was asked for.
 */
export function assertPlatformPermission(permissions: readonly string[], key: PlatformPermissionKey): void {
  if (!platformRoleHasPermission(permissions, key)) throw new Error(`Missing platform permission: "${key}"`);
}

/** The keys of a stored list that still exist. */
export function parsePlatformPermissions(
  stored: readonly unknown[] | null | undefined,
): PlatformPermissionKey[] {
  // Null and undefined count as an empty list. `find` returns the catalogue's own key, which gives
  // the narrow type without a cast, and an entry without a match becomes an empty array that
  // `flatMap` dissolves. Order and repeats are kept.
  return (stored || []).flatMap((entry) => ALL_PLATFORM_PERMISSIONS.find((key) => key === entry) ?? []);
}
