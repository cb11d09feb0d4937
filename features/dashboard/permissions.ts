import type { PermissionKey } from '@/rules/permissions';

/** Any one of them gives a member something to see on the dashboard. */
export const DASHBOARD_PERMISSIONS = [
  'jobs:read',
  'customers:read',
  'invoices:read',
  'estimates:read',
  'reports:read',
  'chat:access',
  'team:manage',
  'warehouses:read',
  'purchaseOrders:read',
] as const satisfies readonly PermissionKey[];
