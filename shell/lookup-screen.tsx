import { Stack, useRouter } from 'expo-router';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { ScanButton } from '@/features/stock/scan-button';
import {
  Badge,
  describeError,
  EmptyState,
  Icon,
  List,
  Loading,
  type Palette,
  SearchBox,
  spacing,
  Touch,
  touch,
  type,
  useDebouncedSearch,
  usePalette,
} from '@/ui';
import { isSearchable, KIND_LABEL_KEY, type LookupHit, routeForHit, useLookup } from './lookup';

/** One search over everything that the member may open; a scanned code opens its record at once. */
export function LookupScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const [typed, setTyped] = useState('');
  const [scanned, setScanned] = useState(false);
  const settled = useDebouncedSearch(typed);
  const { data, error, isFetching, isPlaceholderData } = useLookup(settled);
  const { exact, matches } = data;
  const hits = exact ? [exact, ...matches] : matches;

  // The answer in hand may still be that of the text before the code.
  const found = scanned && settled === typed && !isPlaceholderData && exact ? routeForHit(exact) : null;
  useEffect(() => {
    if (found) router.replace(found);
  }, [found, router]);

  return (
    <View style={{ flex: 1, backgroundColor: palette.background }}>
      <Stack.Screen options={{ headerShown: true, title: t('common.lookup.open') }} />
      <View style={{ gap: spacing.sm, padding: spacing.lg, paddingTop: spacing.sm }}>
        <SearchBox
          palette={palette}
          value={typed}
          placeholder={t('mobile.lookup.searchPlaceholder')}
          clearLabel={t('common.clear')}
          autoFocus
          onChange={(text) => {
            setScanned(false);
            setTyped(text);
          }}
        />
        <ScanButton
          palette={palette}
          label={t('mobile.lookup.scan')}
          onScan={(code) => {
            setScanned(true);
            setTyped(code);
          }}
        />
      </View>
      {error ? (
        <EmptyState palette={palette} title={t('mobile.lookup.loadError')} body={describeError(error)} />
      ) : !isSearchable(settled) ? (
        <EmptyState palette={palette} title={t('mobile.lookup.empty')} body={t('mobile.lookup.emptyHint')} />
      ) : hits.length === 0 && isFetching ? (
        <Loading palette={palette} />
      ) : hits.length === 0 ? (
        <EmptyState
          palette={palette}
          title={t('mobile.reviews.noMatch')}
          body={t('mobile.lookup.noMatchHint')}
        />
      ) : (
        <List
          palette={palette}
          data={hits}
          keyExtractor={({ kind, id }) => `${kind} ${id}`}
          renderItem={({ item }) => (
            <HitRow palette={palette} hit={item} onPress={() => router.navigate(routeForHit(item))} />
          )}
        />
      )}
    </View>
  );
}

interface HitRowProps {
  hit: LookupHit;
  palette: Palette;
  onPress: () => void;
}

function HitRow({ hit, palette, onPress }: HitRowProps) {
  const t = useT();
  const kind = t(KIND_LABEL_KEY[hit.kind]);
  return (
    <Touch
      aria-label={t('mobile.lookup.hitA11y', { kind, title: hit.title })}
      onPress={onPress}
      style={({ pressed }) => [
        styles.hit,
        { borderBottomColor: palette.border },
        pressed && { opacity: 0.7 },
      ]}
    >
      <View style={{ flex: 1, gap: 2 }}>
        <Text numberOfLines={1} style={[type.heading, { color: palette.foreground }]}>
          {hit.title}
        </Text>
        {hit.subtitle ? (
          <Text numberOfLines={1} style={[type.caption, { color: palette.mutedForeground }]}>
            {hit.subtitle}
          </Text>
        ) : null}
      </View>
      <Badge palette={palette} label={kind} />
      <Icon name="chevron-forward" size={16} color={palette.mutedForeground} />
    </Touch>
  );
}

const styles = StyleSheet.create({
  hit: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.md,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
});
