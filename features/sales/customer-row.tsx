import { useRouter } from 'expo-router';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { Icon, type IconName, type Palette, radius, spacing, textIsLarge, tintOn, touch, type } from '@/ui';
import { useContactLinks } from './contact-links';
import type { CustomerListItem } from './customers';
import { mapQuery, shortAddress } from './property-address';

interface CustomerRowProps {
  palette: Palette;
  customer: CustomerListItem;
  last: boolean;
}

/** A customer, with the ways to ring them and to drive there. */
export function CustomerRow({ palette, customer, last }: CustomerRowProps) {
  const t = useT();
  const router = useRouter();
  const { call, navigateTo } = useContactLinks();
  const { id, fullName, phone, primaryAddress, propertyCount } = customer;
  const address = shortAddress(primaryAddress);
  const destination = mapQuery(primaryAddress);
  const more = propertyCount > 1 ? t('mobile.customerList.propertiesSuffix', { count: propertyCount }) : '';
  const large = textIsLarge();
  const lines = large ? 2 : 1;
  const quiet = [type.caption, { color: palette.mutedForeground }];

  return (
    <View style={[styles.row, !last && [styles.divided, { borderBottomColor: palette.border }]]}>
      <Pressable
        role="button"
        aria-label={t('mobile.act.openName', { name: fullName })}
        onPress={() => router.navigate(`/customer/${id}`)}
        style={({ pressed }) => [styles.texts, pressed && { backgroundColor: palette.muted }]}
      >
        <Text numberOfLines={lines} style={[type.heading, { color: palette.foreground }]}>
          {fullName}
        </Text>
        {address && (
          <View style={{ flexDirection: 'row', flexWrap: large ? 'wrap' : 'nowrap' }}>
            <Text numberOfLines={lines} style={[quiet, { flexShrink: 1 }]}>
              {address}
            </Text>
            <Text style={[quiet, { flexShrink: 0 }]}>{more}</Text>
          </View>
        )}
        {phone ? (
          <Text numberOfLines={1} style={[quiet, { fontVariant: ['tabular-nums'] }]}>
            {phone}
          </Text>
        ) : null}
      </Pressable>
      <IconAction
        palette={palette}
        icon="call-outline"
        label={t('mobile.customerList.callName', { name: fullName })}
        disabled={!phone}
        onPress={() => phone && call(phone)}
      />
      <IconAction
        palette={palette}
        icon="navigate-outline"
        label={t('mobile.customerList.navigateTo', { name: fullName })}
        disabled={!destination}
        onPress={() => destination && navigateTo(destination)}
      />
    </View>
  );
}

interface IconActionProps {
  palette: Palette;
  icon: IconName;
  label: string;
  disabled: boolean;
  onPress: () => void;
}

function IconAction({ palette, icon, label, disabled, onPress }: IconActionProps) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.action,
        { borderColor: palette.border, opacity: disabled ? 0.3 : pressed ? 0.6 : 1 },
      ]}
    >
      <Icon name={icon} size={20} color={tintOn(palette, palette.primary)} />
    </Pressable>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: touch.gap, paddingRight: spacing.lg },
  divided: { borderBottomWidth: StyleSheet.hairlineWidth },
  texts: {
    flex: 1,
    minHeight: touch.min,
    justifyContent: 'center',
    gap: 2,
    paddingLeft: spacing.lg,
    paddingVertical: spacing.md,
    outlineOffset: -2,
  },
  action: {
    width: touch.min,
    height: touch.min,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderRadius: radius.md,
  },
});
