import { useQuery } from '@tanstack/react-query';
import { Text } from 'react-native';
import { apiGet } from '@/data/api';
import { pathId } from '@/data/api-path';
import { safeFileName } from '@/data/save-file';
import { useT } from '@/data/translation';
import { type Palette, type } from '@/ui';
import { retryUnanswered, StickerCard } from './sticker-card';

interface EquipmentLabel {
  /** The link as a QR code, a complete SVG document. */
  svg: string;
  name: string;
  /** Opens the unit's page, for customers too. */
  target: string;
}

export const useEquipmentLabel = (equipmentId: string) =>
  useQuery({
    queryKey: ['equipment-label', equipmentId],
    queryFn: () => apiGet<EquipmentLabel>(`/api/mobile/equipment/${pathId(equipmentId)}/qr`),
    enabled: equipmentId !== '',
    staleTime: Number.POSITIVE_INFINITY,
    retry: retryUnanswered,
  });

/** The sticker for a unit at a customer's: a scan of it opens what was done to the unit. */
export function EquipmentQrCard({ equipmentId, palette }: { equipmentId: string; palette: Palette }) {
  const t = useT();
  return (
    <StickerCard
      palette={palette}
      read={useEquipmentLabel(equipmentId)}
      caption={({ target }) => target}
      sticker={({ svg, name }) => ({
        svg,
        first: name,
        second: t('mobile.equipmentQr.printedHint'),
        kind: 'name',
      })}
      fileName={({ name }) => `${safeFileName(name, 'equipment')}-qr.svg`}
    >
      {() => (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.equipmentQr.hint')}</Text>
      )}
    </StickerCard>
  );
}
