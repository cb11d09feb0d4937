/**
 * The rules under their own names. Some are taken from their modules: the membership (membership), the
 * permissions (permissions), the safety form's fields (safety-form), the dashboard's answer
 * (schemas/dashboard-payload), and names that mean something else elsewhere in the app: the invoice and
 * estimate statuses (statuses), `formatDate` and `formatDateTime` (date-text), `entryMinutes` (shifts),
 * `daysBetween` (days-between) and `safeFileName` (schemas/uploads). The rules that the app's screens don't
 * call stay out of its bundle: `web/` offers them.
 */
export * from './activity';
export * from './address-links';
export * from './barcodes';
export * from './commission';
export * from './countries';
export {
  formatAppointmentForCustomer,
  formatJobSlot,
  formatMonthLabel,
  formatShortDate,
  formatTimeOfDay,
} from './date-text';
export * from './day-keys';
export * from './digests';
export * from './documents/edits';
export * from './documents/estimate-choices';
export * from './documents/invoice-due';
export * from './documents/payments';
export * from './documents/tax-and-totals';
export * from './formatting-locale';
export * from './group-by';
export * from './labour-cost';
export * from './leave';
export * from './mail-to-job';
export * from './maintenance-agreements';
export * from './markup';
export * from './money';
export * from './price-book';
export * from './price-list';
export { calendarMonth, type DayPeriod } from './profit-and-loss';
export * from './promotions';
export * from './recurrence';
export * from './schemas';
export {
  type ClockedShift,
  formatMinutes,
  minutesToHours,
  payForMinutes,
  SHIFT_KINDS,
  type ShiftKind,
  shiftKindOf,
  timeToMinutes,
  totalShiftMinutes,
} from './shifts';
export * from './sms-segments';
export * from './stages';
export {
  type BadgeVariant,
  estimateStatusVariant,
  invoiceStatusVariant,
  jobStageVariant,
  PURCHASE_ORDER_STATUSES,
  purchaseOrderStatusVariant,
  VEHICLE_STATUSES,
  vehicleStatusVariant,
} from './statuses';
export * from './stock-transfers';
export * from './subcontractors';
export * from './supplier-invoice-match';
export * from './supplier-invoice-rows';
export * from './text';
export * from './time-zones';
export * from './typed-amount';
export * from './working-hours';
export * from './zone-name';
export * from './zoned-time';
