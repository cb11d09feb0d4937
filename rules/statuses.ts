/**
 * Decides which badge look a status or a job stage gets. Invoices, estimates, purchase orders and
 * vehicles have fixed status lists, each with a table of looks that a shared lookup reads by exact
 * key. Job stages are free text, so they are searched for parts of words instead. Both ways end in
 * "secondary" when nothing fits.
 */
export type BadgeVariant = 'default' | 'secondary' | 'outline' | 'warning' | 'success' | 'destructive';

export const INVOICE_STATUSES = ['draft', 'sent', 'partial', 'paid', 'overdue', 'void'] as const;
export const ESTIMATE_STATUSES = ['draft', 'sent', 'approved', 'declined', 'expired'] as const;
export const PURCHASE_ORDER_STATUSES = ['draft', 'ordered', 'received', 'cancelled'] as const;
export const VEHICLE_STATUSES = ['active', 'in_shop', 'retired'] as const;

/**
 * Asks for a look for each status of a list, so a status added to a list without one fails the
 * type check.
 */
type Variants<Statuses extends readonly string[]> = Record<Statuses[number], BadgeVariant>;

const INVOICE_VARIANTS: Variants<typeof INVOICE_STATUSES> = {
  draft: 'outline',
  sent: 'secondary',
  partial: 'warning',
  paid: 'success',
  overdue: 'destructive',
  void: 'outline',
};
const ESTIMATE_VARIANTS: Variants<typeof ESTIMATE_STATUSES> = {
  draft: 'outline',
  sent: 'secondary',
  approved: 'success',
  declined: 'destructive',
  expired: 'outline',
};
const PURCHASE_ORDER_VARIANTS: Variants<typeof PURCHASE_ORDER_STATUSES> = {
  draft: 'outline',
  ordered: 'warning',
  received: 'success',
  cancelled: 'destructive',
};
const VEHICLE_VARIANTS: Variants<typeof VEHICLE_STATUSES> = {
  active: 'default',
  in_shop: 'secondary',
  retired: 'outline',
};

/** Gives a status its badge; one that is not in the list is "secondary". */
const variantFrom =
  (variants: Partial<Record<string, BadgeVariant>>) =>
  (status: string): BadgeVariant =>
    (Object.hasOwn(variants, status) && variants[status]) || 'secondary';

export const invoiceStatusVariant = variantFrom(INVOICE_VARIANTS);
export const estimateStatusVariant = variantFrom(ESTIMATE_VARIANTS);
export const purchaseOrderStatusVariant = variantFrom(PURCHASE_ORDER_VARIANTS);
export const vehicleStatusVariant = variantFrom(VEHICLE_VARIANTS);

/** Businesses name their own stages: the first group with a hit tells how one looks. */
const STAGE_LOOKS: readonly (readonly [RegExp, BadgeVariant])[] = [
  [/cancel|declin|void/, 'destructive'],
  [/complet|paid|archiv|done|closed/, 'success'],
  [/travel|confirm|dispatch|invoice|paus|wait|hold|block|on_?site|in_?progress/, 'warning'],
];

export function jobStageVariant(keyOrLabel: string): BadgeVariant {
  // The patterns are in lower case, so the text has to be too.
  const text = keyOrLabel.toLowerCase();
  // The order of the groups decides when several fit: "Paid, then cancelled" holds both "paid" and
  // "cancel" and comes out destructive.
  return STAGE_LOOKS.find(([words]) => words.test(text))?.[1] ?? 'secondary';
}
