import { useQueryClient } from '@tanstack/react-query';
import { useIsFocused } from 'expo-router';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { readProblem } from '@/data/read-problem';
import { inEnglish, useT } from '@/data/translation';
import { KeyboardSpace } from '@/platform/keyboard-space';
import {
  Button,
  describeError,
  EmptyState,
  ErrorText,
  List,
  type Palette,
  ReadInstead,
  SearchBox,
  Segmented,
  Select,
  spacing,
  type,
  useDebouncedSearch,
  useReadWhenShown,
  useToast,
} from '@/ui';
import type { Warehouse } from '../locations/warehouses';
import { ScanButton } from '../scan-button';
import { PICK_PAGE_SIZE, type PickPage, type PickScope, usePickableStock } from './pick-list';
import { PickListBar } from './pick-list-bar';
import { PickRow } from './pick-row';
import { createPickWriter, heldOn, rowKey } from './pick-writer';

interface VanStockProps {
  palette: Palette;
  van: Warehouse;
  vanName: string;
  /** Where stock can come from and go back to. */
  places: readonly Warehouse[];
  firstPlaceId: string;
}

export function VanStock({ palette, van, vanName, places, firstPlaceId }: VanStockProps) {
  const t = useT();
  const { showToast } = useToast();
  const client = useQueryClient();
  const [writer] = useState(() => createPickWriter(client));
  const list = useSyncExternalStore(writer.subscribe, writer.now);
  const [direction, setDirection] = useState<'load' | 'return'>('load');
  const [placeId, setPlaceId] = useState(firstPlaceId);
  const [typed, setTyped] = useState('');
  const search = useDebouncedSearch(typed).trim();

  // A page belongs to its view: any other view begins at its first one.
  const view = [direction, placeId, search].join('\n');
  const [turned, setTurned] = useState({ view, page: 0 });
  const page = turned.view === view ? turned.page : 0;
  const turnTo = (next: number) => setTurned({ view, page: next });

  const isLoading = direction === 'load';
  const scope: PickScope = {
    fromWarehouseId: isLoading ? placeId : van.id,
    toWarehouseId: isLoading ? van.id : placeId,
    ...(search !== '' && { search }),
    limit: PICK_PAGE_SIZE,
    offset: page * PICK_PAGE_SIZE,
  };
  const read = usePickableStock(scope);
  useReadWhenShown(read);
  const problem = readProblem(read);

  // The last rows stay until the new ones are there, but nobody can press them: they belong to another view.
  const [shown, setShown] = useState<{ scope: PickScope; page: PickPage }>();
  if (read.data && read.data !== shown?.page) setShown({ scope, page: read.data });
  const isAnother = !read.data || typed.trim() !== search;
  const rows = read.data || !read.isError ? (shown?.page.rows ?? []) : [];
  const pages = Math.max(1, Math.ceil((shown?.page.totalCount ?? 0) / PICK_PAGE_SIZE));
  if (!isAnother && rows.length === 0 && page > 0) turnTo(Math.min(page, pages) - 1);

  useEffect(() => {
    if (shown) writer.see(shown.scope, shown.page);
  }, [writer, shown]);
  const inFront = useIsFocused();
  useEffect(() => {
    if (inFront) return () => writer.settle();
  }, [writer, inFront]);
  /** What has just been typed or tapped belongs to the view that is left. */
  const leaveFor = (next: () => void) => {
    writer.settle();
    next();
  };

  const source = places.find(({ id }) => id === placeId)?.name ?? inEnglish('somewhere', '…');
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const controls = (
    <View style={styles.controls}>
      <Segmented
        palette={palette}
        value={direction}
        options={[
          { value: 'load', label: t('mobile.vanStock.loadTheVan') },
          { value: 'return', label: t('mobile.vanStock.putItBack') },
        ]}
        onChange={(next) =>
          leaveFor(() => {
            setDirection(next);
            turnTo(0);
          })
        }
      />
      <Text style={quiet}>
        {t(isLoading ? 'mobile.vanStock.takingOnto' : 'mobile.vanStock.puttingBack', {
          source,
          van: vanName,
        })}
      </Text>
      <Select
        searchable
        palette={palette}
        label={t(isLoading ? 'mobile.vanStock.takingFrom' : 'mobile.vanStock.puttingBackTo')}
        searchPlaceholder={t('mobile.vanStock.searchLocations')}
        value={placeId}
        options={places.map(({ id, name }) => ({ value: id, label: name }))}
        onChange={(id) => leaveFor(() => setPlaceId(id))}
      />
      <View style={styles.find}>
        <SearchBox
          palette={palette}
          value={typed}
          placeholder={t('mobile.vanStock.searchPlaceholder')}
          onChange={setTyped}
          style={{ flex: 1 }}
        />
        <ScanButton
          palette={palette}
          label={t('vehicles.pick.scan')}
          text={t('mobile.jobUsage.scan')}
          onScan={(code) => leaveFor(() => setTyped(code))}
        />
      </View>
      <Text style={quiet}>{t('mobile.vanStock.tickHint')}</Text>
      <ErrorText palette={palette} message={list.problem ? describeError(list.problem) : null} />
    </View>
  );

  return (
    <KeyboardSpace style={{ backgroundColor: palette.background }}>
      <List
        palette={palette}
        style={{ flex: 1, opacity: isAnother && rows.length > 0 ? 0.6 : 1 }}
        data={rows}
        keyExtractor={(line) => rowKey(shown?.scope ?? scope, line)}
        ListHeaderComponent={controls}
        renderItem={({ item: line, index }) => {
          const at = shown?.scope ?? scope;
          const key = rowKey(at, line);
          const isTyped = list.typed && rowKey(list.typed.scope, list.typed.line) === key;
          return (
            <PickRow
              palette={palette}
              line={line}
              quantity={list.quantities.get(key) ?? line.myQuantity}
              picked={list.ticks.get(key) ?? line.picked}
              typed={isTyped ? (list.typed?.text ?? null) : null}
              place={isLoading ? null : source}
              deaf={isAnother || list.isEnding}
              last={index === rows.length - 1}
              onType={(text) => writer.type(at, line, text)}
              onTyped={() => writer.endTyping()}
              onStep={(by) => writer.step(at, line, by)}
              onTick={(picked) =>
                void writer
                  .tick(at, line, picked)
                  .catch((error) =>
                    showToast({ title: line.name, description: describeError(error), variant: 'error' }),
                  )
              }
            />
          );
        }}
        ListEmptyComponent={
          <View style={styles.empty}>
            <ReadInstead palette={palette} read={read} couldNotLoad={t('mobile.vanStock.loadError')}>
              <EmptyState
                palette={palette}
                title={t('mobile.vanStock.nothingHere')}
                body={t(search === '' ? 'mobile.vanStock.nothingHereBody' : 'common.lookup.empty')}
              />
            </ReadInstead>
          </View>
        }
        ListFooterComponent={
          pages > 1 ? (
            <Pages
              palette={palette}
              page={page}
              pages={pages}
              onTurn={(next) => leaveFor(() => turnTo(next))}
            />
          ) : undefined
        }
      />
      <PickListBar
        palette={palette}
        writer={writer}
        scope={scope}
        held={heldOn(scope, list)}
        isInView={({ line }) =>
          rows.some(({ itemType, itemId }) => itemType === line.itemType && itemId === line.itemId)
        }
        isLoading={isLoading}
        waits={list.unanswered > 0 || list.quantities.size > 0 || isAnother}
        problem={read.data && problem ? describeError(problem) : null}
      />
    </KeyboardSpace>
  );
}

interface PagesProps {
  palette: Palette;
  /** The first is 0. */
  page: number;
  pages: number;
  onTurn: (page: number) => void;
}

function Pages({ palette, page, pages, onTurn }: PagesProps) {
  const t = useT();
  const turn = { palette, variant: 'quiet', size: 'small' } as const;
  return (
    <View style={styles.pages}>
      <Button {...turn} label={t('common.previous')} disabled={page === 0} onPress={() => onTurn(page - 1)} />
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {inEnglish(`${page + 1} of ${pages}`, `${page + 1} / ${pages}`)}
      </Text>
      <Button
        {...turn}
        label={t('common.next')}
        disabled={page + 1 >= pages}
        onPress={() => onTurn(page + 1)}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  controls: { gap: spacing.md, padding: spacing.lg },
  find: { flexDirection: 'row', gap: spacing.sm },
  empty: { minHeight: 160 },
  pages: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    padding: spacing.lg,
  },
});
