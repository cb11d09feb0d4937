import { useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { Button, Card, DetailRow, formatNumber, type Palette, ReadSection, spacing, type } from '@/ui';
import { useStockAtLocation } from '../warehouses/warehouse-stock';
import { useWarehouses } from '../warehouses/warehouses';

interface OnTheVanProps {
  palette: Palette;
  vehicle: { id: string };
}

/** What the van carries, for those who may see stock. */
export function OnTheVan(props: OnTheVanProps) {
  return useMay('warehouses:read') && <Load {...props} />;
}

function Load({ palette, vehicle }: OnTheVanProps) {
  const t = useT();
  const router = useRouter();
  const canMove = useMay('warehouses:write');
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <Card palette={palette} title={t('vehicles.pick.onVan')}>
      <ReadSection palette={palette} read={useWarehouses()}>
        {(warehouses) => {
          const van = warehouses.find(({ vehicleId }) => vehicleId === vehicle.id);
          if (!van) return <Text style={quiet}>{t('mobile.vehicle.noStockLocation')}</Text>;
          const base = warehouses.find(({ id }) => id === van.parentWarehouseId);
          return (
            <>
              <Stock palette={palette} warehouseId={van.id} />
              {base && <Text style={quiet}>{t('vehicles.stock.basedAt', { warehouse: base.name })}</Text>}
              {canMove && (
                <Button
                  palette={palette}
                  label={t('vehicles.stock.manage')}
                  onPress={() => router.navigate(`/vehicles/stock/${vehicle.id}`)}
                />
              )}
            </>
          );
        }}
      </ReadSection>
    </Card>
  );
}

function Stock({ palette, warehouseId }: { palette: Palette; warehouseId: string }) {
  const t = useT();
  return (
    <ReadSection palette={palette} read={useStockAtLocation(warehouseId)}>
      {(lines) =>
        lines.length > 0 ? (
          <View style={{ gap: spacing.xs }}>
            {lines.map(({ id, name, quantityOnHand: quantity, unit }) => (
              <DetailRow
                key={id}
                numeric
                palette={palette}
                label={name}
                value={unit ? t('mobile.act.quantityUnit', { quantity, unit }) : formatNumber(quantity)}
              />
            ))}
          </View>
        ) : (
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.vehicle.nothingOnVan')}
          </Text>
        )
      }
    </ReadSection>
  );
}
