import { useT } from '@/data/translation';
import { useBusinessTax } from '@/features/sales/business-tax';
import { Card, ReadSection, Select } from '@/ui';
import { useSupplierOptions } from './catalogue-list';
import type { ItemFormPart } from './item-fields';

/** Stands for the empty text, which no option can have. */
const NONE = '__none__';

export function SupplierCard({ palette, form }: ItemFormPart) {
  const t = useT();
  return (
    <Card palette={palette}>
      <ReadSection palette={palette} read={useSupplierOptions()}>
        {(suppliers) => (
          <Select
            searchable
            palette={palette}
            label={t('materials.supplier')}
            searchPlaceholder={t('suppliers.searchAriaLabel')}
            value={form.fields.supplierId || NONE}
            options={[
              { value: NONE, label: t('accounting.expenses.none') },
              ...suppliers.map(({ id, name }) => ({ value: id, label: name })),
            ]}
            onChange={(value) => form.edit({ supplierId: value === NONE ? '' : value })}
          />
        )}
      </ReadSection>
    </Card>
  );
}

/** Only a business that charges tax has a rate to choose. */
export function TaxRateCard({ palette, form }: ItemFormPart) {
  const t = useT();
  const tax = useBusinessTax().data;
  if (!tax?.registered || tax.rates.length === 0) return null;
  return (
    <Card palette={palette}>
      <Select
        palette={palette}
        label={t('materials.taxRate')}
        value={form.fields.taxRateId || NONE}
        options={[
          { value: NONE, label: t('materials.taxRateDefault') },
          ...tax.rates.map(({ id, name }) => ({ value: id, label: name })),
        ]}
        onChange={(value) => form.edit({ taxRateId: value === NONE ? '' : value })}
      />
    </Card>
  );
}
