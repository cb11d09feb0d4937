import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  type Palette,
  type Submit,
  spacing,
  type,
} from '@/ui';
import type { Warehouse } from './warehouses';

interface ManageCardProps {
  palette: Palette;
  location: Warehouse;
  holdsStock: boolean;
  remove: Submit<void>;
}

/** For a fixed store: a van's location goes with its van. */
export function ManageCard({ palette, location, holdsStock, remove }: ManageCardProps) {
  const t = useT();
  const router = useRouter();
  const { id, name, isDefault } = location;
  const ask = () =>
    confirmDestructive({
      title: t('mobile.act.removeNameConfirm', { name }),
      message: t(holdsStock ? 'mobile.warehouse.removeBody' : 'mobile.warehouse.removeEmptyBody'),
      cancelLabel: t('maintenancePlans.agreement.keepIt'),
      confirmLabel: remove.label,
      onConfirm: () => remove.send(),
    });
  return (
    <Card palette={palette} style={styles.card}>
      <View style={styles.buttons}>
        <Button
          palette={palette}
          variant="quiet"
          style={styles.button}
          label={t('common.edit')}
          onPress={() => router.navigate(`/warehouses/edit/${id}`)}
        />
        {!isDefault && (
          <Button
            palette={palette}
            variant="danger"
            style={styles.button}
            label={remove.label}
            busy={remove.busy}
            onPress={ask}
          />
        )}
      </View>
      {isDefault && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.warehouse.isDefault')}
        </Text>
      )}
      <ErrorText palette={palette} message={remove.problem && describeError(remove.problem)} />
    </Card>
  );
}

const styles = StyleSheet.create({
  card: { margin: spacing.lg },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  button: { flexGrow: 1, flexBasis: 120 },
});
