import type { CatalogueChoice } from '@/features/sales/line-item-catalogue';
import type { MaintenancePlan } from '@/features/sales/maintenance-plans';
import type { MessageKey } from '@/i18n';
import { amountText, isUnclearAmount } from '@/rules';
import { numberIn, oneMore } from '../typed-number';
import type { Bundle, BundleInput, BundleItem } from './bundles';

/** A component while its quantity is being typed; whatever else is stored with it stays. */
export type Component = Omit<BundleItem, 'quantity'> & { quantity: string };

export const bundleFields = (bundle: Bundle | null) => ({
  name: bundle?.name ?? '',
  description: bundle?.description ?? '',
  components: (bundle?.items ?? []).map(
    (item): Component => ({ ...item, quantity: amountText(item.quantity) }),
  ),
  planId: bundle?.maintenancePlanId ?? null,
  planDiscount: amountText(bundle?.planDiscountPercent ?? 0),
});

export type BundleFields = ReturnType<typeof bundleFields>;

export const toItems = (components: readonly Component[]): BundleItem[] =>
  components.map((component) => ({ ...component, quantity: numberIn(component.quantity) }));

/** One more of the chosen thing. */
export function withChoice(components: readonly Component[], choice: CatalogueChoice): Component[] {
  const { kind, id, name, unitPrice } = choice;
  if (kind === 'bundle') return [...components];
  const isChoice = (component: Component) => component.type === kind && component.id === id;
  if (!components.some(isChoice)) return [...components, { type: kind, id, name, quantity: '1', unitPrice }];
  return components.map((component) =>
    isChoice(component) ? { ...component, quantity: oneMore(component.quantity) } : component,
  );
}

/** What a bundle still needs. */
export function missingOf({ name, components }: BundleFields): MessageKey | null {
  if (name.trim() === '') return 'mobile.bundle.needName';
  return components.length === 0 ? 'mobile.bundle.needComponent' : null;
}

/** The form as the service takes it; null while a number in it can't be read. */
export function bundleInput(
  fields: BundleFields,
  stored: Pick<Bundle, 'maintenancePlanId'> | null,
  plans?: readonly Pick<MaintenancePlan, 'id' | 'isActive'>[],
): BundleInput | null {
  const { name, description, components, planId, planDiscount } = fields;
  const numbers = [planDiscount, ...components.map(({ quantity }) => quantity)];
  if (numbers.some((typed) => isUnclearAmount(typed, { fine: true }))) return null;
  const plan = plans?.find(({ id }) => id === planId);
  // A stored one that is not among the plans is newer than they are; a chosen one was deleted since.
  const stays = plan ? plan.isActive : !plans || planId === stored?.maintenancePlanId;
  return {
    name: name.trim(),
    customerFacingDescription: description.trim(),
    items: toItems(components),
    maintenancePlanId: stays ? planId : null,
    planDiscountPercent: numberIn(planDiscount),
  };
}

export const offered = <Plan extends Pick<MaintenancePlan, 'isActive'>>(plans: readonly Plan[]): Plan[] =>
  plans.filter(({ isActive }) => isActive);
