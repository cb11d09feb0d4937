/*
 * Sums up a list of expenses: the totals, the VAT that comes back, and the same figures for each
 * category in the list. The key type, the labels and the check on outside values all derive from
 * one list of categories. Summaries do not depend on that check, so an expense under an unknown
 * category is still counted.
 */
import { groupBy } from '../group-by';
import { knownText } from '../known-text';

/** The running costs of the company behind the service. Businesses have categories of their own. */
export const EXPENSE_CATEGORIES = [
  { key: 'infrastructure', label: 'Infrastructure', hint: 'Hosting, database, storage, CDN' },
  { key: 'software', label: 'Software', hint: 'Tools and subscriptions the company runs on' },
  { key: 'telecoms', label: 'Telecoms', hint: 'SMS, phone numbers, calls, broadband' },
  { key: 'payment_fees', label: 'Payment fees', hint: 'Stripe fees, bank charges, FX' },
  { key: 'marketing', label: 'Marketing', hint: 'Advertising, content, sponsorships' },
  { key: 'professional', label: 'Professional fees', hint: 'Accountancy, legal, insurance' },
  { key: 'contractors', label: 'Contractors', hint: 'People paid outside payroll' },
  { key: 'equipment', label: 'Equipment', hint: 'Laptops, phones, hardware' },
  { key: 'office', label: 'Office', hint: 'Rent, utilities, supplies' },
  { key: 'travel', label: 'Travel', hint: 'Travel and subsistence' },
  { key: 'other', label: 'Other', hint: 'Anything that fits nowhere above' },
] as const;

/**
 * Derived from the list, so a new category needs only an entry there. Without its const assertion
 * the keys would widen to plain strings.
 */
export type ExpenseCategory = (typeof EXPENSE_CATEGORIES)[number]['key'];

export const EXPENSE_CATEGORY_KEYS: readonly ExpenseCategory[] = EXPENSE_CATEGORIES.map(({ key }) => key);

export const EXPENSE_RECURRENCES = ['one_off', 'monthly', 'quarterly', 'yearly'] as const;
export type ExpenseRecurrence = (typeof EXPENSE_RECURRENCES)[number];

export interface Expense {
  /**
   * Any text, not just a known key: an unknown one gets a group of its own.
   */
  category: string;
  netCents: number;
  vatCents: number;
  vatReclaimable: boolean;
}

export interface ExpenseCategorySummary {
  category: string;
  label: string;
  netCents: number;
  vatCents: number;
  count: number;
  /**
   * Share of the total net amount: 5000 of 7000 is about 71.43. It is 0 when that total is not
   * above zero.
   */
  sharePercent: number;
}

export interface ExpenseSummary {
  count: number;
  netCents: number;
  vatCents: number;
  /**
   * Already contained in vatCents, so the two must not be added up.
   */
  reclaimableVatCents: number;
  /** What the expenses really cost: net, and the VAT that nobody gives back. */
  costCents: number;
  byCategory: ExpenseCategorySummary[];
}

export function expenseCategoryLabel(key: string): string {
  // An unknown key is its own label, so a summary never lacks one.
  return EXPENSE_CATEGORIES.find((category) => category.key === key)?.label ?? key;
}

export function parseExpenseCategory(value: unknown): ExpenseCategory | null {
  return knownText(EXPENSE_CATEGORY_KEYS, value);
}

export function parseExpenseRecurrence(value: unknown): ExpenseRecurrence | null {
  return knownText(EXPENSE_RECURRENCES, value);
}

const sum = (expenses: readonly Expense[], field: 'netCents' | 'vatCents') =>
  expenses.reduce((total, expense) => total + expense[field], 0);

export function summariseExpenses(expenses: readonly Expense[]): ExpenseSummary {
  const netCents = sum(expenses, 'netCents');
  const vatCents = sum(expenses, 'vatCents');
  const reclaimableVatCents = sum(
    expenses.filter((expense) => expense.vatReclaimable),
    'vatCents',
  );
  // The share is guarded because a total of zero would divide 0 by 0 and give NaN. Sorting is
  // stable, so groups with equal net amounts stay in the order groupBy gave them.
  const byCategory = Array.from(
    groupBy(expenses, (expense) => expense.category),
    ([category, own]) => ({
      category,
      label: expenseCategoryLabel(category),
      netCents: sum(own, 'netCents'),
      vatCents: sum(own, 'vatCents'),
      count: own.length,
      sharePercent: netCents > 0 ? (sum(own, 'netCents') / netCents) * 100 : 0,
    }),
  ).sort((a, b) => b.netCents - a.netCents);
  // A net 100 with VAT of 20 costs 100 when the VAT is reclaimable, and 120 when it is not.
  return {
    count: expenses.length,
    netCents,
    vatCents,
    reclaimableVatCents,
    costCents: netCents + vatCents - reclaimableVatCents,
    byCategory,
  };
}
