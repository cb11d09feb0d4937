import type { Href } from 'expo-router';
import type { MessageKey } from '@/i18n';
import type { PermissionKey } from '@/rules/permissions';
import type { IconName } from '@/ui';
import type { NavGroup } from './navigation';

export interface MoreEntry {
  href: Href & string;
  group: NavGroup;
  icon: IconName;
  labelKey: MessageKey;
}

interface Area extends MoreEntry {
  /** Any one of them shows the area; one that names none is there for everybody. */
  permissions?: readonly PermissionKey[];
}

/** What has no place on the tab bar. */
const AREAS: readonly Area[] = [
  { href: '/team', group: 'Work', icon: 'people-circle-outline', labelKey: 'nav.team' },
  {
    href: '/subcontractors',
    group: 'Work',
    icon: 'hammer-outline',
    labelKey: 'nav.subcontractors',
    permissions: ['team:manage'],
  },
  { href: '/timesheets', group: 'Work', icon: 'time-outline', labelKey: 'mobile.more.timesheet' },
  {
    href: '/price-book',
    group: 'Sales',
    icon: 'pricetag-outline',
    labelKey: 'mobile.priceBook.title',
    permissions: ['priceBook:read'],
  },
  {
    href: '/catalogue/service',
    group: 'Sales',
    icon: 'construct-outline',
    labelKey: 'nav.services',
    permissions: ['services:write'],
  },
  {
    href: '/estimate-templates',
    group: 'Sales',
    icon: 'documents-outline',
    labelKey: 'mobile.more.quoteTemplates',
    permissions: ['estimates:write'],
  },
  {
    href: '/bundles',
    group: 'Sales',
    icon: 'albums-outline',
    labelKey: 'nav.bundles',
    permissions: ['bundles:read'],
  },
  {
    href: '/maintenance-plans',
    group: 'Sales',
    icon: 'repeat-outline',
    labelKey: 'maintenancePlans.title',
    permissions: ['services:read'],
  },
  {
    href: '/catalogue/material',
    group: 'Inventory',
    icon: 'cube-outline',
    labelKey: 'nav.materials',
    permissions: ['inventory:write'],
  },
  {
    href: '/catalogue/product',
    group: 'Inventory',
    icon: 'pricetags-outline',
    labelKey: 'nav.products',
    permissions: ['inventory:write'],
  },
  {
    href: '/catalogue/supplier',
    group: 'Inventory',
    icon: 'business-outline',
    labelKey: 'nav.suppliers',
    permissions: ['inventory:write'],
  },
  {
    href: '/purchase-orders',
    group: 'Inventory',
    icon: 'receipt-outline',
    labelKey: 'purchaseOrders.title',
    permissions: ['purchaseOrders:read', 'purchaseOrders:create', 'purchaseOrders:edit'],
  },
  {
    href: '/supplier-invoices',
    group: 'Inventory',
    icon: 'document-text-outline',
    labelKey: 'accounting.overview.supplierLine',
    permissions: ['purchaseOrders:read'],
  },
  {
    href: '/vehicles',
    group: 'Inventory',
    icon: 'bus-outline',
    labelKey: 'nav.vehicles',
    permissions: ['fleet:read'],
  },
  {
    href: '/warehouses',
    group: 'Inventory',
    icon: 'file-tray-stacked-outline',
    labelKey: 'nav.warehouses',
    permissions: ['warehouses:read'],
  },
  {
    href: '/email',
    group: 'Communication',
    icon: 'mail-outline',
    labelKey: 'common.email',
    permissions: ['customers:read'],
  },
  { href: '/activity', group: 'Business', icon: 'pulse-outline', labelKey: 'nav.activity' },
  {
    href: '/reviews',
    group: 'Business',
    icon: 'star-outline',
    labelKey: 'nav.reviews',
    permissions: ['reviews:read'],
  },
  {
    href: '/accounting',
    group: 'Business',
    icon: 'wallet-outline',
    labelKey: 'nav.accounting',
    permissions: ['reports:read'],
  },
  { href: '/support', group: 'Business', icon: 'help-buoy-outline', labelKey: 'support.title' },
];

export const areasFor = (held: readonly string[]): MoreEntry[] =>
  AREAS.filter(({ permissions }) => permissions?.some((permission) => held.includes(permission)) ?? true);
