export const ALL_PERMISSIONS = [
  'business:manage',
  'team:invite',
  'team:manage',
  'customers:read',
  'customers:write',
  'jobs:read',
  'jobs:write',
  'jobs:assign',
  'estimates:read',
  'estimates:write',
  'invoices:read',
  'invoices:write',
  'payments:process',
  'reports:read',
  'settings:manage',
  'services:read',
  'services:write',
  'inventory:read',
  'inventory:write',
  'checklists:write',
  'safetyForms:write',
  'purchaseOrders:read',
  'purchaseOrders:create',
  'purchaseOrders:edit',
  'purchaseOrders:delete',
  'reviews:read',
  'campaigns:manage',
  'chat:access',
  'priceBook:read',
  'team:viewLocations',
  'fleet:read',
  'fleet:write',
  'site:manage',
  'bundles:read',
  'bundles:write',
  'warehouses:read',
  'warehouses:write',
  'timesheets:read',
  'timesheets:write',
  'payroll:read',
  'payroll:write',
  'dispatch:read',
  'requests:read',
] as const;

export type PermissionKey = (typeof ALL_PERMISSIONS)[number];

interface PermissionGroup {
  label: string;
  description?: string;
  permissions: readonly { key: PermissionKey; label: string }[];
}

/** The keys as the role editor shows them. */
export const PERMISSION_GROUPS: readonly PermissionGroup[] = [
  {
    label: 'Business',
    permissions: [
      { key: 'business:manage', label: 'Manage business profile & billing' },
      { key: 'settings:manage', label: 'Manage settings' },
    ],
  },
  {
    label: 'Team',
    permissions: [
      { key: 'team:invite', label: 'Invite team members' },
      { key: 'team:manage', label: 'Manage team members' },
      { key: 'team:viewLocations', label: 'View all employee locations on the map' },
    ],
  },
  {
    label: 'Customers',
    permissions: [
      { key: 'customers:read', label: 'View customers' },
      { key: 'customers:write', label: 'Edit customers' },
    ],
  },
  {
    label: 'Jobs',
    permissions: [
      { key: 'jobs:read', label: 'View jobs' },
      { key: 'jobs:write', label: 'Edit jobs' },
      { key: 'jobs:assign', label: 'Assign jobs' },
    ],
  },
  {
    label: 'Estimates',
    permissions: [
      { key: 'estimates:read', label: 'View estimates' },
      { key: 'estimates:write', label: 'Edit estimates' },
    ],
  },
  {
    label: 'Invoices & payments',
    permissions: [
      { key: 'invoices:read', label: 'View invoices' },
      { key: 'invoices:write', label: 'Edit invoices' },
      { key: 'payments:process', label: 'Process payments' },
    ],
  },
  {
    label: 'Reports',
    permissions: [{ key: 'reports:read', label: 'View reports' }],
  },
  {
    label: 'Pay',
    permissions: [
      { key: 'payroll:read', label: 'See what each person is paid' },
      { key: 'payroll:write', label: 'Set pay rates and salaries' },
    ],
  },
  {
    label: 'Services',
    permissions: [
      { key: 'services:read', label: 'View services' },
      { key: 'services:write', label: 'Edit services' },
    ],
  },
  {
    label: 'Price Book',
    permissions: [{ key: 'priceBook:read', label: 'View price book' }],
  },
  {
    label: 'Inventory',
    permissions: [
      { key: 'inventory:read', label: 'View inventory' },
      { key: 'inventory:write', label: 'Edit inventory' },
    ],
  },
  {
    label: 'Fleet',
    permissions: [
      { key: 'fleet:read', label: 'View vehicles' },
      { key: 'fleet:write', label: 'Manage vehicles' },
    ],
  },
  {
    label: 'Purchase orders',
    permissions: [
      { key: 'purchaseOrders:read', label: 'View purchase orders' },
      { key: 'purchaseOrders:create', label: 'Create purchase orders' },
      { key: 'purchaseOrders:edit', label: 'Edit purchase orders' },
      { key: 'purchaseOrders:delete', label: 'Cancel purchase orders' },
    ],
  },
  {
    label: 'Checklists & safety forms',
    permissions: [
      { key: 'checklists:write', label: 'Manage checklist templates' },
      { key: 'safetyForms:write', label: 'Manage safety form templates' },
    ],
  },
  {
    label: 'Reviews',
    permissions: [
      { key: 'reviews:read', label: 'View customer reviews' },
      { key: 'campaigns:manage', label: 'Send email campaigns to customers' },
    ],
  },
  {
    label: 'Chat',
    permissions: [{ key: 'chat:access', label: 'Send and receive team chat messages' }],
  },
  {
    label: 'Site',
    permissions: [{ key: 'site:manage', label: 'Manage the public site & booking page address' }],
  },
  {
    label: 'Bundles',
    permissions: [
      { key: 'bundles:read', label: 'View bundles' },
      { key: 'bundles:write', label: 'Edit bundles' },
    ],
  },
  {
    label: 'Warehouses',
    permissions: [
      { key: 'warehouses:read', label: 'View warehouses' },
      { key: 'warehouses:write', label: 'Edit warehouses' },
    ],
  },
  {
    label: 'Timesheets',
    description: 'Everyone can always view and edit their own hours without either of these.',
    permissions: [
      { key: 'timesheets:read', label: "View everyone's timesheets" },
      { key: 'timesheets:write', label: 'Add and edit hours for other people' },
    ],
  },
  {
    label: 'Dispatch',
    permissions: [
      { key: 'dispatch:read', label: 'View the dispatch board' },
      { key: 'requests:read', label: 'View incoming requests' },
    ],
  },
];

export function roleHasPermission(permissions: readonly string[], key: PermissionKey): boolean {
  return permissions.includes(key);
}

export function assertPermission(permissions: readonly string[], key: PermissionKey): void {
  if (!roleHasPermission(permissions, key)) throw new Error(`Missing permission: "${key}"`);
}
