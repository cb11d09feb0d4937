import { useRouter } from 'expo-router';
import { View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { Button, formatCurrency, type Palette, spacing } from '@/ui';
import type { MoneyDocument } from './documents';

interface DocumentLinksProps {
  palette: Palette;
  documents: readonly MoneyDocument[];
}

/** The way to each of some documents. Estimates have no number: their price tells them apart. */
export function DocumentLinks({ palette, documents }: DocumentLinksProps) {
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const nameOf = ({ kind, number, totalCents }: MoneyDocument) => {
    if (kind === 'estimate') return `${t('documents.estimate')} · ${formatCurrency(totalCents, currency)}`;
    return number === null ? t('documents.invoice') : t('mobile.invoice.numbered', { number });
  };
  if (documents.length === 0) return null;
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
      {documents.map((document) => (
        <Button
          key={document.id}
          variant="quiet"
          size="small"
          palette={palette}
          label={nameOf(document)}
          onPress={() => router.navigate(`/${document.kind}/${document.id}`)}
        />
      ))}
    </View>
  );
}
