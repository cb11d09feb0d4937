import { translateNow } from '@/i18n';
import { addDays, isUnclearAmount, readAmount, readPercent } from '@/rules';
import { forExample } from '@/ui';
import type { NewMilestone } from './milestones';

export interface MilestoneForm {
  name: string;
  basis: NewMilestone['basis'];
  value: string;
  /** Due so many days from the day it is added; null for no due day. */
  days: number | null;
  /** A day key, which goes before the days. */
  day: string | null;
}

export const EMPTY_MILESTONE: MilestoneForm = {
  name: '',
  basis: 'percent',
  value: '',
  days: null,
  day: null,
};

/** Why the value can't be sent, as far as the member can see it while they type. */
export function valueProblem({ basis, value }: MilestoneForm): string | null {
  if (basis === 'amount') return isUnclearAmount(value) ? forExample('1250.00') : null;
  const isFine = value.trim() === '' || (readPercent(value) ?? Number.POSITIVE_INFINITY) <= 100;
  return isFine ? null : translateNow('mobile.milestones.overHundred');
}

/** What the form sends; null until it is complete. `today` is a day key. */
export function readMilestone(form: MilestoneForm, today: string): NewMilestone | null {
  const { basis, days, day } = form;
  const name = form.name.trim();
  const value = (basis === 'percent' ? readPercent(form.value) : readAmount(form.value)) ?? 0;
  if (name === '' || value <= 0 || valueProblem(form)) return null;
  const dueAt = day ?? (days === null ? undefined : addDays(today, days));
  return { name, basis, value, ...(dueAt && { dueAt }) };
}
