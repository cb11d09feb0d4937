import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  Badge,
  Card,
  confirmDestructive,
  IconButton,
  type Palette,
  spacing,
  Touch,
  touch,
  type,
  useSubmit,
} from '@/ui';
import { AddLink } from './add-link';
import { type CustomerDetail, type CustomerSite, useDeleteProperty } from './customer-record';
import { shortAddress } from './property-address';

interface CustomerAddressesProps {
  customer: CustomerDetail;
  canWrite: boolean;
  palette: Palette;
}

/** Where work is done for a customer. */
export function CustomerAddresses({ customer, canWrite, palette }: CustomerAddressesProps) {
  const t = useT();
  const router = useRouter();
  const { id, properties } = customer;
  const ofCustomer = `customerId=${id}`;
  const deletion = useDeleteProperty(id);
  const remove = useSubmit(deletion, {
    label: t('mobile.customer.deleteThisAddress'),
    done: () => ({ title: t('mobile.customer.addressDeleted'), variant: 'success' }),
    couldNot: t('mobile.customer.couldNotDeleteAddress'),
  });
  const confirmRemoval = (site: CustomerSite) => {
    const label = site.label || shortAddress(site.address) || t('mobile.customer.thisAddress');
    confirmDestructive({
      title: t('mobile.customer.deleteAddressAsk'),
      message: t('mobile.customer.deleteAddressWarn', { label }),
      onConfirm: () => remove.send(site.id),
    });
  };

  return (
    <Card
      palette={palette}
      title={t(properties.length === 1 ? 'common.address' : 'mobile.customer.addresses')}
      action={
        canWrite && (
          <AddLink
            palette={palette}
            label={t('mobile.customer.addAnAddress')}
            href={`/property/new?${ofCustomer}`}
          />
        )
      }
      rows={properties.length > 0}
    >
      {properties.length === 0 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.customer.noAddressYet')}
        </Text>
      )}
      {properties.map((site, index) => (
        <PropertyRow
          key={site.id}
          palette={palette}
          site={site}
          last={index === properties.length - 1}
          onEdit={canWrite ? () => router.navigate(`/property/${site.id}?${ofCustomer}`) : undefined}
        >
          {canWrite && (
            <IconButton
              palette={palette}
              icon="trash-outline"
              size={20}
              label={t('mobile.customer.deleteThisAddress')}
              busy={deletion.isPending && deletion.variables === site.id}
              onPress={() => confirmRemoval(site)}
            />
          )}
        </PropertyRow>
      ))}
    </Card>
  );
}

interface PropertyRowProps {
  site: CustomerSite;
  palette: Palette;
  last: boolean;
  /** Absent for a member who may not change addresses. */
  onEdit: (() => void) | undefined;
  children: ReactNode;
}

function PropertyRow({ site, palette, last, onEdit, children }: PropertyRowProps) {
  const t = useT();
  const address = shortAddress(site.address) ?? t('mobile.customer.noAddress');
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <View style={[styles.row, !last && [styles.divided, { borderBottomColor: palette.border }]]}>
      <Touch
        role={onEdit ? 'button' : 'none'}
        disabled={!onEdit}
        onPress={onEdit}
        style={({ pressed }) => [styles.texts, pressed && { backgroundColor: palette.muted }]}
      >
        <View style={styles.heading}>
          <Text style={[type.heading, { flexShrink: 1, minWidth: 0, color: palette.foreground }]}>
            {site.label || address}
          </Text>
          {site.isPrimary && (
            <Badge palette={palette} label={t('mobile.customer.mainAddress')} tone="success" />
          )}
        </View>
        {site.label ? <Text style={quiet}>{address}</Text> : null}
        {site.notes ? <Text style={quiet}>{site.notes}</Text> : null}
      </Touch>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing.xs },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  texts: {
    flex: 1,
    minHeight: touch.min,
    justifyContent: 'center',
    gap: 2,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
  },
  heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
});
