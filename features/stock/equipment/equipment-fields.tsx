import { inEnglish, useT } from '@/data/translation';
import { Card, type Edits, Field, type Palette } from '@/ui';
import type { EquipmentDetail, EquipmentInput } from './equipment';

/** The form's texts. */
type EquipmentTexts = Required<EquipmentInput>;

export const equipmentTexts = (piece?: EquipmentDetail): EquipmentTexts => ({
  name: piece?.name ?? '',
  brand: piece?.brand ?? '',
  model: piece?.model ?? '',
  serialNumber: piece?.serialNumber ?? '',
  installDate: piece?.installDate ?? '',
  warrantyExpiresAt: piece?.warrantyExpiresAt ?? '',
  serviceIntervalMonths: piece?.serviceIntervalMonths?.toString() ?? '',
  notes: piece?.notes ?? '',
});

/** What the form sends; null until the piece has a name. */
export function equipmentInput(texts: EquipmentTexts): EquipmentInput | null {
  const filled = (text: string) => text.trim() || undefined;
  const name = texts.name.trim();
  return name === ''
    ? null
    : {
        name,
        brand: filled(texts.brand),
        model: filled(texts.model),
        serialNumber: filled(texts.serialNumber),
        installDate: filled(texts.installDate),
        warrantyExpiresAt: filled(texts.warrantyExpiresAt),
        serviceIntervalMonths: texts.serviceIntervalMonths.trim(),
        notes: filled(texts.notes),
      };
}

interface EquipmentFieldsProps {
  palette: Palette;
  form: Edits<EquipmentTexts>;
  autoFocus?: boolean;
}

export function EquipmentFields({ palette, form, autoFocus }: EquipmentFieldsProps) {
  const t = useT();
  const code = { autoCapitalize: 'characters', autoCorrect: false } as const;
  const day = {
    keyboardType: 'numbers-and-punctuation',
    autoCapitalize: 'none',
    autoCorrect: false,
  } as const;
  // Nothing is completed by the phone, which would offer the member's own details.
  const bind = (name: keyof EquipmentTexts) => ({
    ...form.text(name),
    palette,
    autoComplete: 'off' as const,
  });
  return (
    <>
      <Card palette={palette} title={t('products.form.identity')}>
        <Field
          {...bind('name')}
          label={t('common.name')}
          placeholder={t('mobile.equipmentForm.namePlaceholder')}
          autoFocus={autoFocus}
        />
        <Field
          {...bind('brand')}
          label={t('vehicles.fields.make')}
          placeholder={t('mobile.equipmentForm.makePlaceholder')}
          autoCapitalize="words"
        />
        <Field
          {...bind('model')}
          {...code}
          label={t('vehicles.fields.model')}
          placeholder={t('mobile.equipmentForm.modelPlaceholder')}
        />
        <Field
          {...bind('serialNumber')}
          {...code}
          label={t('equipment.serialNumber')}
          placeholder="7731600123"
          hint={t('mobile.equipmentForm.serialHint')}
        />
      </Card>
      <Card palette={palette} title={t('mobile.asset.dates')}>
        <Field
          {...bind('installDate')}
          {...day}
          label={t('documents.assetRegister.installed')}
          placeholder="2024-03-15"
          hint={inEnglish('Year-month-day.', t('errors.validation.dateFormat'))}
        />
        <Field
          {...bind('warrantyExpiresAt')}
          {...day}
          label={t('mobile.equipmentForm.warrantyEnds')}
          placeholder="2034-03-15"
          hint={t('mobile.equipmentForm.warrantyHint')}
        />
        <Field
          {...bind('serviceIntervalMonths')}
          label={t('mobile.equipmentForm.serviceEvery')}
          placeholder="12"
          inputMode="numeric"
          hint={inEnglish('1 to 120. Leave blank to stop tracking a service date for this.', '1–120')}
        />
      </Card>
      <Card palette={palette} title={t('common.notes')}>
        <Field
          {...bind('notes')}
          label={t('mobile.subcontractor.notesPlaceholder')}
          placeholder={t('mobile.equipmentForm.notesPlaceholder')}
          multiline
          numberOfLines={4}
        />
      </Card>
    </>
  );
}
