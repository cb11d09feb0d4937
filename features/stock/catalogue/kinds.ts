import type { MessageKey } from '@/i18n';
import type { PermissionKey } from '@/rules/permissions';

/** What the catalogue holds: bought and used up, sold as it is, done, and who is bought from. */
const CATALOGUE_KINDS = ['material', 'product', 'service', 'supplier'] as const;
export type CatalogueKind = (typeof CATALOGUE_KINDS)[number];

export const isCatalogueKind = (text: string | undefined): text is CatalogueKind =>
  CATALOGUE_KINDS.some((kind) => kind === text);

/** What lies on shelves and in vans. */
export type StockedKind = 'material' | 'product';

export const isStocked = (kind: CatalogueKind): kind is StockedKind =>
  kind === 'material' || kind === 'product';

/** The right to change records of the kind. */
export const writePermission = (kind: CatalogueKind): PermissionKey =>
  kind === 'service' ? 'services:write' : 'inventory:write';

export interface CatalogueField {
  /** In what is sent. */
  key: string;
  /** In the record. */
  column: string;
  label: MessageKey;
  placeholder?: MessageKey;
  hint?: MessageKey;
  kind?: 'money' | 'quantity' | 'multiline' | 'choice' | 'switch';
  choices?: readonly { value: string; label: MessageKey }[];
  keyboard?: 'email-address' | 'phone-pad';
  autoCapitalize?: 'sentences' | 'words' | 'none';
  /** Stands beside the next field, when that is a half one as well. */
  half?: boolean;
}

interface CatalogueShape {
  /** Bought from somebody, so its price may follow its cost. */
  hasSupplier: boolean;
  hasTaxRate: boolean;
  /** A retired one can be brought back. */
  canReactivate: boolean;
  fields: readonly CatalogueField[];
}

const nameField = (placeholder: MessageKey, autoCapitalize: CatalogueField['autoCapitalize'] = 'sentences') =>
  ({ key: 'name', column: 'name', label: 'common.name', placeholder, autoCapitalize }) as const;

const DESCRIPTION: CatalogueField = {
  key: 'description',
  column: 'description',
  label: 'common.description',
  kind: 'multiline',
  autoCapitalize: 'sentences',
};

const CODES: CatalogueField[] = [
  { key: 'sku', column: 'sku', label: 'materials.sku', autoCapitalize: 'none' },
  {
    key: 'barcode',
    column: 'barcode',
    label: 'materials.barcode',
    hint: 'mobile.catalogue.fields.barcodeHint',
    autoCapitalize: 'none',
  },
];

const REORDER_POINT: CatalogueField = {
  key: 'reorderPoint',
  column: 'reorder_point',
  label: 'mobile.catalogue.fields.reorderAt',
  kind: 'quantity',
};

const cost = (key: string, column: string): CatalogueField => ({
  key,
  column,
  label: 'priceBook.table.cost',
  kind: 'money',
  half: true,
});
const sellPrice = (key: string, column: string): CatalogueField => ({
  key,
  column,
  label: 'mobile.catalogue.fields.sellsFor',
  hint: 'mobile.catalogue.fields.sellsForHint',
  kind: 'money',
  half: true,
});

const STOCKED = { hasSupplier: true, hasTaxRate: true, canReactivate: true };
const PLAIN = { hasSupplier: false, hasTaxRate: false, canReactivate: false };

/** One form serves all kinds: this is what it shows of each. */
export const CATALOGUE_SHAPES: Record<CatalogueKind, CatalogueShape> = {
  material: {
    ...STOCKED,
    fields: [
      nameField('mobile.catalogue.fields.materialNamePlaceholder'),
      ...CODES,
      {
        key: 'unit',
        column: 'unit',
        label: 'materials.unit',
        placeholder: 'mobile.catalogue.fields.unitPlaceholder',
        autoCapitalize: 'none',
      },
      cost('unitCost', 'unit_cost'),
      sellPrice('retailPrice', 'retail_price'),
      REORDER_POINT,
    ],
  },
  product: {
    ...STOCKED,
    fields: [
      nameField('mobile.catalogue.fields.productNamePlaceholder'),
      ...CODES,
      DESCRIPTION,
      cost('costPrice', 'cost_price'),
      sellPrice('unitPrice', 'unit_price'),
      REORDER_POINT,
    ],
  },
  service: {
    ...PLAIN,
    hasTaxRate: true,
    fields: [
      nameField('mobile.catalogue.fields.serviceNamePlaceholder'),
      { key: 'category', column: 'category', label: 'services.category', autoCapitalize: 'sentences' },
      DESCRIPTION,
      { key: 'defaultPrice', column: 'default_price', label: 'common.price', kind: 'money' },
      {
        key: 'pricingUnit',
        column: 'pricing_unit',
        label: 'services.pricingUnit',
        hint: 'mobile.catalogue.fields.perHourHint',
        kind: 'choice',
        choices: [
          { value: 'fixed', label: 'services.pricingUnitFixed' },
          { value: 'hourly', label: 'services.pricingUnitHourly' },
        ],
      },
      {
        key: 'isInternal',
        column: 'is_internal',
        label: 'services.internalOnly',
        hint: 'mobile.catalogue.fields.internalHint',
        kind: 'switch',
      },
    ],
  },
  supplier: {
    ...PLAIN,
    fields: [
      nameField('mobile.catalogue.fields.supplierNamePlaceholder', 'words'),
      {
        key: 'contactName',
        column: 'contact_name',
        label: 'suppliers.table.contact',
        autoCapitalize: 'words',
      },
      {
        key: 'email',
        column: 'email',
        label: 'common.email',
        keyboard: 'email-address',
        autoCapitalize: 'none',
      },
      {
        key: 'orderEmail',
        column: 'order_email',
        label: 'suppliers.orderEmail',
        hint: 'mobile.catalogue.fields.orderEmailHint',
        keyboard: 'email-address',
        autoCapitalize: 'none',
      },
      { key: 'phone', column: 'phone', label: 'common.phone', keyboard: 'phone-pad' },
      {
        key: 'notes',
        column: 'notes',
        label: 'common.notes',
        kind: 'multiline',
        autoCapitalize: 'sentences',
      },
    ],
  },
};
