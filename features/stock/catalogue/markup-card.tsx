import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { AmountField, Card, formatCurrency, Segmented, type } from '@/ui';
import type { ItemFormPart } from './item-fields';
import { type ItemFields, isFinePrice, markedUpCents } from './item-form';

/** A sell price that follows the cost. */
export function MarkupCard({ palette, form, stored }: ItemFormPart & { stored: ItemFields }) {
  const t = useT();
  const currency = useCurrency();
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const { markupType = '', markupValue = '' } = form.fields;
  return (
    <Card palette={palette} title={t('materials.markupType')}>
      <Text style={quiet}>{t('mobile.catalogue.markupHint')}</Text>
      <Segmented
        palette={palette}
        value={markupType}
        options={[
          { value: '', label: t('accounting.expenses.none') },
          { value: 'percent', label: t('mobile.catalogue.markupPercent') },
          { value: 'flat', label: t('mobile.catalogue.markupFlat') },
        ]}
        onChange={(value) => form.edit({ markupType: value })}
      />
      {markupType !== '' && (
        <>
          <AmountField
            {...form.text('markupValue')}
            palette={palette}
            label={t(
              markupType === 'percent'
                ? 'mobile.catalogue.markupPercentHint'
                : 'mobile.catalogue.markupFlatHint',
            )}
            placeholder="0"
            fine={isFinePrice(markupValue, stored.markupValue)}
          />
          <Text style={quiet}>
            {t('mobile.catalogue.fields.sellsFor')} {formatCurrency(markedUpCents(form.fields), currency)}
          </Text>
        </>
      )}
    </Card>
  );
}
