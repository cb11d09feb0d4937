import { useQuery } from '@tanstack/react-query';
import { Text } from 'react-native';
import { ApiError, apiGet } from '@/data/api';
import { pathId } from '@/data/api-path';
import { safeFileName } from '@/data/save-file';
import { useT } from '@/data/translation';
import { normaliseBarcode } from '@/rules';
import { type Palette, tintOn, type } from '@/ui';
import { retryUnanswered, StickerCard } from './sticker-card';

interface StockLabel {
  /** The barcode as a QR code, a complete SVG document. */
  svg: string;
  barcode: string;
  name: string;
}

type Kind = 'material' | 'product';

export const useStockLabel = (kind: Kind, itemId: string) =>
  useQuery({
    queryKey: ['stock-label', kind, itemId],
    queryFn: () => apiGet<StockLabel>(`/api/mobile/stock-label/${kind}s/${pathId(itemId)}`),
    enabled: itemId !== '',
    staleTime: Number.POSITIVE_INFINITY,
    retry: retryUnanswered,
  });

interface StockLabelCardProps {
  palette: Palette;
  kind: Kind;
  itemId: string;
  /** What stands in the form, saved or not. */
  draftBarcode: string;
}

/** The sticker for a box, a bin or a shelf. */
export function StockLabelCard({ palette, kind, itemId, draftBarcode }: StockLabelCardProps) {
  const t = useT();
  const label = useStockLabel(kind, itemId);
  const hasNoCode = label.error instanceof ApiError && label.error.status === 404;
  return (
    <StickerCard
      palette={palette}
      read={label}
      noCode={hasNoCode ? t('materials.qrNoCode') : null}
      caption={({ barcode }) => barcode}
      sticker={({ svg, barcode, name }) => ({ svg, first: barcode, second: name, kind: 'code' })}
      fileName={({ barcode }) => `${safeFileName(barcode, 'label')}.svg`}
    >
      {({ barcode }) => (
        <>
          <Text
            selectable
            style={[type.label, { fontFamily: 'monospace', letterSpacing: 0.5, color: palette.foreground }]}
          >
            {barcode}
          </Text>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.stockLabel.hint')}
          </Text>
          {normaliseBarcode(draftBarcode) !== barcode && (
            <Text style={[type.caption, { color: tintOn(palette, palette.warning) }]}>
              {t('mobile.stockLabel.stale')}
            </Text>
          )}
        </>
      )}
    </StickerCard>
  );
}
