import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { DeleteButton, type Palette, type Submit, spacing, type } from '@/ui';
import type { Warehouse } from './warehouses';

interface RemoveWarehouseProps {
  palette: Palette;
  location: Warehouse;
  holdsStock: boolean;
  remove: Submit<void>;
}

/** For a fixed store: a van's location goes with its van, and the default one has to stay. */
export function RemoveWarehouse({ palette, location, holdsStock, remove }: RemoveWarehouseProps) {
  const t = useT();
  return (
    <View style={{ padding: spacing.lg }}>
      {location.isDefault ? (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.warehouse.isDefault')}
        </Text>
      ) : (
        <DeleteButton
          palette={palette}
          submit={remove}
          question={{
            title: t('mobile.act.removeNameConfirm', { name: location.name }),
            message: t(holdsStock ? 'mobile.warehouse.removeBody' : 'mobile.warehouse.removeEmptyBody'),
            cancelLabel: t('maintenancePlans.agreement.keepIt'),
            confirmLabel: remove.label,
          }}
        />
      )}
    </View>
  );
}
