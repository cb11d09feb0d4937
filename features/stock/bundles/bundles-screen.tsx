import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Button,
  Card,
  CardTitle,
  confirmDestructive,
  DetailRow,
  formatCurrency,
  ListPage,
  type Palette,
  PermittedScreen,
  spacing,
  type,
  useListView,
  usePalette,
  useSubmit,
} from '@/ui';
import { type Bundle, useBundles, useSetBundleActive } from './bundles';

export function BundlesScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('nav.bundles')}
      permission="bundles:read"
      refusal={t('mobile.bundleList.noPermission')}
    >
      <Bundles />
    </PermittedScreen>
  );
}

function Bundles() {
  const palette = usePalette();
  const t = useT();
  const view = useListView();
  const bundles = useBundles();
  const canWrite = useMay('bundles:write');
  const searched = view.search.toLowerCase();
  const shown = bundles.data?.filter(({ name }) => name.toLowerCase().includes(searched)) ?? [];
  const addLabel = t('mobile.bundleList.add');
  return (
    <ListPage
      palette={palette}
      view={view}
      read={{ ...bundles, items: shown }}
      row={(bundle) => <BundleCard palette={palette} bundle={bundle} canWrite={canWrite} />}
      searchPlaceholder={t('mobile.bundleList.searchPlaceholder')}
      couldNotLoad={t('mobile.dashboard.couldNotLoad')}
      noMatch={t('mobile.bundleList.emptyHint')}
      empty={{ title: t('bundles.emptyState'), body: t('mobile.bundleList.emptyHint') }}
      add={canWrite && { href: '/bundles/new', label: addLabel, invitation: addLabel }}
    />
  );
}

interface BundleCardProps {
  palette: Palette;
  bundle: Bundle;
  canWrite: boolean;
}

function BundleCard({ palette, bundle, canWrite }: BundleCardProps) {
  const t = useT();
  const currency = useCurrency();
  const { name, description, items, isActive, totalCents, planDiscountPercent: percent } = bundle;
  return (
    <Card palette={palette} style={styles.card}>
      <CardTitle small palette={palette} title={name}>
        <Text style={[type.heading, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
          {formatCurrency(totalCents, currency)}
        </Text>
        {!isActive && <Badge palette={palette} label={t('mobile.bundleList.notOffered')} />}
      </CardTitle>
      {description ? (
        <Text style={[type.body, { color: palette.foreground }]}>{description}</Text>
      ) : (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t('mobile.bundleList.noDescription')}
        </Text>
      )}
      <View>
        <DetailRow palette={palette} label={t('bundles.components')} value={String(items.length)} numeric />
        {bundle.maintenancePlanId && (
          <DetailRow
            palette={palette}
            label={t('mobile.bundleList.throwsInPlan')}
            value={
              percent > 0
                ? t('mobile.bundleList.percentOff', { percent })
                : t('mobile.bundleList.atFullPrice')
            }
          />
        )}
      </View>
      {canWrite && <BundleActions palette={palette} bundle={bundle} />}
    </Card>
  );
}

function BundleActions({ palette, bundle: { id, name, isActive } }: Omit<BundleCardProps, 'canWrite'>) {
  const t = useT();
  const router = useRouter();
  const label = t(isActive ? 'mobile.bundleList.stopOffering' : 'mobile.bundleList.offerAgain');
  const offer = useSubmit(useSetBundleActive(id), {
    label,
    done: (_answer, active) => ({
      title: t(active ? 'mobile.bundleList.backOnList' : 'mobile.bundleList.noLongerOffered'),
    }),
    couldNot: label,
  });
  const stop = () =>
    confirmDestructive({
      title: t('mobile.bundleList.retireTitle', { name }),
      message: t('mobile.bundleList.retireBody'),
      cancelLabel: t('mobile.bundleList.keepOffering'),
      confirmLabel: t('mobile.bundleList.stop'),
      onConfirm: () => offer.send(false),
    });
  return (
    <View style={styles.actions}>
      <Button
        palette={palette}
        variant="quiet"
        size="small"
        style={styles.action}
        label={t('mobile.bundleList.edit')}
        onPress={() => router.navigate(`/bundles/${id}`)}
      />
      <Button
        palette={palette}
        variant="quiet"
        size="small"
        style={styles.action}
        label={label}
        busy={offer.busy}
        onPress={() => (isActive ? stop() : offer.send(true))}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: spacing.lg, marginTop: spacing.md },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  action: { flexGrow: 1, flexBasis: 110 },
});
