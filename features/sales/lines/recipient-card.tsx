import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Card, CardLink, confirmDestructive, type Palette, type } from '@/ui';
import { type CustomerChoice, CustomerPicker } from '../customer-picker';

interface RecipientCardProps {
  palette: Palette;
  customer: CustomerChoice | null;
  onChange: (customer: CustomerChoice) => void;
  /** For a document that is begun already: the next customer must not get its lines. */
  discard: false | { what: string; drop: () => void };
}

/** Whom a new estimate or invoice is for. */
export function RecipientCard({ palette, customer, onChange, discard }: RecipientCardProps) {
  const t = useT();
  const askToDiscard = (what: string, drop: () => void) =>
    confirmDestructive({
      title: t('mobile.waiting.discardConfirm'),
      message: t('mobile.waiting.discardBody', { what }),
      confirmLabel: t('mobile.waiting.discard'),
      onConfirm: drop,
    });
  return (
    <Card
      palette={palette}
      title={t('common.lookup.kinds.customer')}
      action={
        discard ? (
          <CardLink
            palette={palette}
            text={t('mobile.waiting.discard')}
            onPress={() => askToDiscard(discard.what, discard.drop)}
          />
        ) : (
          // Keeps its room, so that the first letter doesn't move the page.
          <View />
        )
      }
    >
      <CustomerPicker palette={palette} value={customer} onChange={onChange} />
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.newInvoice.needsEmail')}
      </Text>
    </Card>
  );
}
