import type { QueryKey } from '@tanstack/react-query';

/** Whether the phone keeps a data set, so that its screens open without a signal after a restart. */
type Keeping =
  | 'kept'
  | 'not kept'
  /** A list that is kept, but not its searches: the typed text stands at this place of the key. */
  | { keptUnlessTextAt: number };

/** All that screens read from the service, by the first element of its query keys. */
const DATA_SETS = {
  // Jobs
  jobs: 'kept',
  'jobs-paged': { keptUnlessTextAt: 4 },
  job: 'kept',
  'job-notes': 'kept',
  'job-checklists': 'kept',
  'job-safety-forms': 'kept',
  'job-milestones': 'kept',
  'job-equipment': 'kept',
  'job-attachments': 'not kept',
  'job-catalog': { keptUnlessTextAt: 3 },
  'job-expenses': 'not kept',
  'job-photo': 'not kept',
  'job-photos': 'not kept',
  'job-signatures': 'not kept',
  'job-subcontractors': 'not kept',
  'job-time': 'not kept',
  'job-usage': 'not kept',
  'checklist-templates': 'kept',
  'safety-form-templates': 'kept',
  'safety-form-photo-urls': 'not kept',
  'hourly-services': 'not kept',
  'workflow-stages': 'kept',
  subcontractor: 'not kept',
  subcontractors: 'not kept',

  // Planning, time and location
  'open-time-entry': 'kept',
  timesheet: 'not kept',
  'timesheet-jobs': 'not kept',
  dashboard: 'not kept',
  'dashboard-clock': 'kept',
  dispatch: 'not kept',
  'dispatch-map': 'not kept',
  nearest: 'not kept',
  'route-order': 'not kept',
  requests: 'not kept',
  'assignable-members': 'not kept',
  'auto-clock-target': 'not kept',
  'location-consent': 'not kept',

  // Customers, estimates, invoices and plans
  customers: { keptUnlessTextAt: 2 },
  customer: 'kept',
  'customer-properties': 'kept',
  'customer-equipment': 'kept',
  'customer-thread': 'not kept',
  money: 'not kept',
  'money-all': 'not kept',
  estimate: 'not kept',
  'estimate-template': 'not kept',
  'estimate-templates': 'not kept',
  invoice: 'not kept',
  'line-item-catalogue': 'not kept',
  'card-reader-enabled': 'not kept',
  agreement: 'not kept',
  'agreement-events': 'not kept',
  agreements: 'not kept',
  'maintenance-plan': 'not kept',
  'maintenance-plans': 'not kept',

  // Catalogue, stock, equipment and vehicles
  catalogue: 'not kept',
  'catalogue-item': 'not kept',
  'price-book': 'not kept',
  bundle: 'not kept',
  bundles: 'not kept',
  pickable: 'not kept',
  'stock-at': 'not kept',
  'stock-label': 'not kept',
  warehouses: 'not kept',
  'warehouse-summaries': 'not kept',
  'orderable-materials': 'not kept',
  'purchase-order': 'not kept',
  'purchase-orders': 'not kept',
  'supplier-invoice': 'not kept',
  'supplier-invoices': 'not kept',
  'supplier-options': 'not kept',
  'equipment-detail': 'kept',
  'equipment-label': 'not kept',
  'my-vehicle': 'not kept',
  vehicle: 'not kept',
  'vehicle-history': 'not kept',
  vehicles: 'not kept',

  // Team, account and business
  'my-team-member': 'kept',
  'my-profile': 'not kept',
  'team-member': 'not kept',
  'team-member-skills': 'not kept',
  'team-member-work': 'not kept',
  'team-members': 'not kept',
  'business-roles': 'not kept',
  'commission-rule': 'not kept',
  'time-off': 'not kept',
  'business-settings': 'kept',
  'business-tax': 'not kept',
  'color-theme': 'not kept',
  'account-deletion': 'not kept',
  'account-settings': 'not kept',
  'payment-settings': 'not kept',
  accounting: 'not kept',
  activity: 'not kept',
  expenses: 'not kept',
  reviews: 'not kept',
  'review-summary': 'not kept',

  // Messages, mail and support
  'chat-channels': 'not kept',
  'chat-members': 'not kept',
  'chat-messages': 'not kept',
  'chat-roster': 'not kept',
  email: 'not kept',
  'email-counts': 'not kept',
  'email-message': 'not kept',
  notifications: 'not kept',
  support: 'not kept',

  // The app itself
  'app-version': 'not kept',
  lookup: 'not kept',
  'mobile-tabs': 'not kept',
  'whats-new': 'not kept',
} as const satisfies Record<string, Keeping>;

type DataSet = keyof typeof DATA_SETS;

declare module '@tanstack/react-query' {
  interface Register {
    queryKey: readonly [DataSet, ...unknown[]];
  }
}

export function isKeptOnPhone([dataSet, ...rest]: QueryKey): boolean {
  // A build that knew other data sets may have left some.
  const keeping: Keeping | undefined = DATA_SETS[dataSet];
  return typeof keeping === 'object' ? !rest[keeping.keptUnlessTextAt - 1] : keeping === 'kept';
}

interface Touched {
  /** What is read of the one record: the second element of these keys is its id. */
  own?: readonly DataSet[];
  /** What else may show it. */
  lists?: readonly DataSet[];
}

/** What shows jobs beside each other, or that there is none yet. */
const JOB_LISTS = [
  'jobs',
  'jobs-paged',
  'dispatch',
  'dispatch-map',
  'requests',
  'dashboard',
] as const satisfies readonly DataSet[];

/**
 * What a change leaves out of date, no matter who makes it and when: this phone at once, its outbox later, or
 * somebody else.
 */
const CHANGES = {
  job: {
    own: ['job'],
    lists: [...JOB_LISTS, 'route-order', 'nearest', 'job-time', 'open-time-entry'],
  },
  'job-note': { own: ['job-notes', 'job'] },
  /** What is written on the spot is kept for the business's next jobs, too. */
  'job-checklist': { own: ['job-checklists'], lists: ['checklist-templates'] },
  'job-safety-form': { own: ['job-safety-forms'], lists: ['safety-form-templates'] },
  'job-photo': { own: ['job-photos', 'job-attachments'] },
  'job-signature': { own: ['job-signatures'] },
  'job-attachment': { own: ['job-attachments'] },
  /** Stock leaves and comes back with what is booked, and tracked time becomes labour or tracked time again. */
  'job-usage': {
    own: ['job-usage'],
    lists: ['job-catalog', 'stock-at', 'warehouse-summaries', 'catalogue', 'catalogue-item', 'job-time'],
  },
  'job-expense': { own: ['job-expenses'], lists: ['expenses', 'accounting'] },
  /** It enters the equipment's history as well. */
  'job-equipment': { own: ['job-equipment'], lists: ['equipment-detail'] },
  'job-milestone': { own: ['job-milestones'] },
  'job-milestone-invoiced': {
    own: ['job-milestones', 'job'],
    lists: ['money', 'money-all', 'dashboard', 'accounting'],
  },
  'job-subcontractor': { own: ['job-subcontractors'] },
  subcontractor: { own: ['subcontractor'], lists: ['subcontractors', 'job-subcontractors'] },
  /** One tap on the clock ends time on one job and may begin it on another. */
  time: { lists: ['open-time-entry', 'job-time', 'timesheet', 'dispatch', 'dispatch-map', 'dashboard'] },
  dashboard: { lists: ['dashboard'] },
  request: { lists: ['requests'] },
  'driving-order': { lists: ['route-order'] },

  'customer-message': { own: ['customer-thread'] },
  customer: { own: ['customer', 'customer-properties'], lists: ['customers'] },
  estimate: { own: ['estimate'], lists: ['money', 'money-all', 'dashboard', 'requests'] },
  /** Approving one may begin an agreement. */
  'estimate-answer': {
    own: ['estimate'],
    lists: ['money', 'money-all', 'dashboard', 'requests', 'agreements'],
  },
  'estimate-converted': {
    own: ['estimate'],
    lists: [...JOB_LISTS, 'money', 'money-all'],
  },
  'estimate-template': { own: ['estimate-template'], lists: ['estimate-templates'] },
  invoice: { own: ['invoice'], lists: ['money', 'money-all', 'dashboard', 'accounting'] },
  /** The job moves on with its invoice. */
  'job-invoiced': {
    own: ['job'],
    lists: [...JOB_LISTS, 'money', 'money-all', 'accounting'],
  },
  'maintenance-plan': { own: ['maintenance-plan'], lists: ['maintenance-plans'] },
  agreement: { own: ['agreement', 'agreement-events'], lists: ['agreements', 'maintenance-plans'] },

  'catalogue-item': {
    lists: [
      'catalogue',
      'catalogue-item',
      'stock-label',
      'job-catalog',
      'price-book',
      'line-item-catalogue',
      'supplier-options',
      'orderable-materials',
    ],
  },
  bundle: { own: ['bundle'], lists: ['bundles', 'price-book', 'line-item-catalogue'] },
  stock: { lists: ['stock-at', 'warehouse-summaries', 'catalogue', 'catalogue-item', 'job-catalog'] },
  warehouse: { lists: ['warehouses', 'warehouse-summaries', 'stock-at', 'catalogue'] },
  'purchase-order': {
    own: ['purchase-order'],
    lists: [
      'purchase-orders',
      'catalogue',
      'catalogue-item',
      'job-catalog',
      'stock-at',
      'warehouse-summaries',
    ],
  },
  'supplier-invoice': { own: ['supplier-invoice'], lists: ['supplier-invoices', 'accounting'] },
  equipment: {
    own: ['equipment-detail', 'equipment-label'],
    lists: ['customer-equipment', 'job-equipment'],
  },
  vehicle: {
    own: ['vehicle', 'vehicle-history'],
    // Every vehicle has a stock location, named after it.
    lists: ['vehicles', 'my-vehicle', 'warehouses', 'warehouse-summaries', 'stock-at'],
  },

  'team-member': {
    own: ['team-member', 'team-member-work', 'commission-rule'],
    lists: ['team-members', 'time-off', 'assignable-members', 'my-profile'],
  },
  'member-time': {
    own: ['team-member-work'],
    lists: ['open-time-entry', 'job-time', 'timesheet', 'dispatch', 'dispatch-map', 'dashboard'],
  },
  'location-sharing': { lists: ['my-profile', 'location-consent'] },
  settings: { lists: ['color-theme', 'payment-settings', 'account-settings'] },
  'account-deletion': { lists: ['account-deletion'] },
  'business-role': { lists: ['business-roles', 'team-members'] },
  expense: { lists: ['expenses', 'job-expenses', 'accounting'] },

  chat: { own: ['chat-messages', 'chat-members'], lists: ['chat-channels'] },
  'chat-list': { lists: ['chat-channels'] },
  email: { own: ['email-message'], lists: ['email', 'email-counts'] },
  'job-from-email': {
    own: ['email-message'],
    lists: [...JOB_LISTS, 'email', 'email-counts', 'customers'],
  },
  notification: { lists: ['notifications'] },
  support: { lists: ['support'] },
} as const satisfies Record<string, Touched>;

export type Change = keyof typeof CHANGES;

/** The query keys that the change leaves out of date; without the record's id, those of every such record. */
export function touchedBy(change: Change, id?: string): QueryKey[] {
  const { own = [] }: Touched = CHANGES[change];
  return [...own.map((dataSet): QueryKey => (id ? [dataSet, id] : [dataSet])), ...listsShowing(change)];
}

/** The same without the record itself, which may be gone. */
export function listsShowing(change: Change): QueryKey[] {
  const { lists = [] }: Touched = CHANGES[change];
  return lists.map((dataSet): QueryKey => [dataSet]);
}
