import type { MessageKey } from '@/i18n';

export type TaxTreatment = 'standard' | 'reverse_charge' | 'zero' | 'exempt';

export const TAX_TREATMENTS: readonly { value: TaxTreatment; label: MessageKey }[] = [
  { value: 'standard', label: 'common.lineItems.treatment.standard' },
  { value: 'reverse_charge', label: 'common.lineItems.treatment.reverseCharge' },
  { value: 'zero', label: 'common.lineItems.treatment.zero' },
  { value: 'exempt', label: 'common.lineItems.treatment.exempt' },
];
