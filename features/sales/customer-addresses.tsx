/*
 * Shows a customer's properties as rows of a card, with adding, opening and deleting for members
 * who may write. The card hands each property to a PropertyRow, which opens the property's page
 * when pressed and puts DeleteAddress beside its text. A deletion passes from the icon through a
 * question to the write. No copy of the list is kept here, so a row goes once the customer passed
 * in no longer has that property.
 */
import { useRouter } from 'expo-router';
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
  /**
   * Without it the card is for reading: no link to add, rows that cannot be pressed and no delete
   * buttons.
   */
  canWrite: boolean;
  palette: Palette;
}

/** Where work is done for a customer. */
export function CustomerAddresses({ customer, canWrite, palette }: CustomerAddressesProps) {
  const t = useT();
  const { id, properties } = customer;
  return (
    <Card
      palette={palette}
      title={t(properties.length === 1 ? 'common.address' : 'mobile.customer.addresses')}
      action={
        canWrite && (
          <AddLink
            palette={palette}
            label={t('mobile.customer.addAnAddress')}
            href={`/property/new?customerId=${id}`}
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
          customerId={id}
          site={site}
          canWrite={canWrite}
          last={index === properties.length - 1}
        />
      ))}
    </Card>
  );
}

interface PropertyRowProps {
  customerId: string;
  site: CustomerSite;
  canWrite: boolean;
  palette: Palette;
  /**
   * The last row draws no line below itself.
   */
  last: boolean;
}

function PropertyRow({ customerId, site, canWrite, palette, last }: PropertyRowProps) {
  const t = useT();
  const router = useRouter();
  // Used both as the heading of a site without a label and as the second line of one with a label,
  // so it needs a phrase to show when there is no short address.
  const address = shortAddress(site.address) ?? t('mobile.customer.noAddress');
  const quiet = [type.caption, { color: palette.mutedForeground }];
  // The address gets a line of its own only below a label, so that it does not stand there twice:
  // "Workshop" at "12 Mill Lane" gives two lines, the same site without a label just "12 Mill
  // Lane". The delete button is a sibling of the Touch, outside the area that opens the page.
  return (
    <View style={[styles.row, !last && [styles.divided, { borderBottomColor: palette.border }]]}>
      <Touch
        role={canWrite ? 'button' : 'none'}
        disabled={!canWrite}
        onPress={() => router.navigate(`/property/${site.id}?customerId=${customerId}`)}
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
      {canWrite && <DeleteAddress palette={palette} customerId={customerId} site={site} />}
    </View>
  );
}

/** Every address has a write of its own, so that several can be on their way. */
function DeleteAddress({
  customerId,
  site,
  palette,
}: Pick<PropertyRowProps, 'customerId' | 'site' | 'palette'>) {
  const t = useT();
  const remove = useSubmit(useDeleteProperty(customerId), {
    label: t('mobile.customer.deleteThisAddress'),
    // The title is made when the deletion is done, not when the row is drawn.
    done: () => ({ title: t('mobile.customer.addressDeleted'), variant: 'success' }),
    couldNot: t('mobile.customer.couldNotDeleteAddress'),
  });
  const confirmRemoval = () => {
    // The question has to name something: the label, else the short address, else a general
    // phrase. An empty string is passed over at each step.
    const label = site.label || shortAddress(site.address) || t('mobile.customer.thisAddress');
    confirmDestructive({
      title: t('mobile.customer.deleteAddressAsk'),
      message: t('mobile.customer.deleteAddressWarn', { label }),
      // The one place that sends the deletion; a press on the icon alone changes nothing.
      onConfirm: () => remove.send(site.id),
    });
  };
  return (
    <IconButton
      palette={palette}
      icon="trash-outline"
      size={20}
      label={remove.label}
      busy={remove.busy}
      onPress={confirmRemoval}
    />
  );
}

/**
 * The texts take the width that the delete button leaves, and their least height of touch.min
 * keeps a row with a single short line tall enough to press.
 */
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
  heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: spacing.sm, rowGap: 2 },
});
