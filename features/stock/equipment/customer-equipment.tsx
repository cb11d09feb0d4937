import { useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { AddLink } from '@/features/sales/add-link';
import { Badge, Card, ListRow, type Palette, ReadSection, type } from '@/ui';
import { type EquipmentSummary, useCustomerEquipment } from './equipment';
import { WARRANTY_TONES, warrantyState } from './warranty';

interface CustomerEquipmentProps {
  palette: Palette;
  customer: { id: string };
  canWrite: boolean;
}

/** What the business looks after at a customer's. */
export function CustomerEquipment({ palette, customer, canWrite }: CustomerEquipmentProps) {
  const t = useT();
  const equipment = useCustomerEquipment(customer.id);
  const hasRows = Boolean(equipment.data?.length);
  return (
    <Card
      palette={palette}
      title={t('common.lookup.kinds.equipment')}
      action={
        canWrite && (
          <AddLink
            palette={palette}
            label={t('customers.detail.equipment.addSummary')}
            href={`/asset/new?customerId=${customer.id}`}
          />
        )
      }
      rows={hasRows}
    >
      <ReadSection palette={palette} read={equipment} rows={hasRows}>
        {(pieces) =>
          hasRows ? (
            <View>
              {pieces.map((piece, place) => (
                <EquipmentRow
                  key={piece.id}
                  palette={palette}
                  piece={piece}
                  last={place === pieces.length - 1}
                />
              ))}
            </View>
          ) : (
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {t('mobile.customer.noEquipment')}
            </Text>
          )
        }
      </ReadSection>
    </Card>
  );
}

interface EquipmentRowProps {
  palette: Palette;
  piece: EquipmentSummary;
  last: boolean;
}

function EquipmentRow({ palette, piece, last }: EquipmentRowProps) {
  const t = useT();
  const router = useRouter();
  const warranty = warrantyState(piece.warrantyExpiresAt);
  const kind = [piece.brand, piece.model].filter(Boolean).join(' ');
  return (
    <ListRow
      palette={palette}
      title={piece.name}
      subtitle={[kind, piece.serialNumber].filter(Boolean).join(' · ')}
      trailing={
        warranty && (
          <Badge
            palette={palette}
            label={t(
              warranty.tone === 'expired'
                ? 'customers.detail.equipment.warrantyExpired'
                : 'customers.detail.equipment.underWarranty',
            )}
            tone={WARRANTY_TONES[warranty.tone]}
          />
        )
      }
      last={last}
      onPress={() => router.navigate(`/asset/${piece.id}`)}
    />
  );
}
