import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { isAppRoute } from '@/data/app-route';
import { useIsOnline } from '@/data/connectivity';
import { noSignal, readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { WorkdayControl } from '@/features/planning/clock-control';
import { useClockedIn } from '@/features/planning/clocked-in';
import type { DashboardData } from '@/rules/schemas/dashboard-payload';
import {
  Action,
  ActionRow,
  EmptyState,
  Heading,
  List,
  type Palette,
  PermittedScreen,
  ReadFrame,
  ReadInstead,
  spacing,
  usePalette,
  usePullToRefresh,
  useReadEachDay,
  useReadWhenShown,
} from '@/ui';
import { type Block, blocksOf } from './blocks';
import { Clock } from './clock';
import { useClockPlace, useDashboard } from './dashboard';
import { figuresIn, Stats } from './figures';
import { DASHBOARD_PERMISSIONS } from './permissions';
import { Widget } from './widget';

/** The day at a glance, as the member has put it together. */
export const DashboardScreen = () => (
  <PermittedScreen permission={DASHBOARD_PERMISSIONS}>
    <Dashboard />
  </PermittedScreen>
);

function Dashboard() {
  const palette = usePalette();
  const t = useT();
  const read = useDashboard();
  useReadWhenShown(read);
  useReadEachDay(read);
  const pull = usePullToRefresh(read);
  const isOnTheClock = useClockedIn() !== null;
  const [isOnMap, setOnMap] = useState(false);
  const isOnline = useIsOnline();
  const { data } = read;

  const clockPlace = useClockPlace(data);
  // Drawn before the rest is there, for the first tap of the day; no other place is sure to stay the clock's.
  const isClockAhead = !data && clockPlace === 'first';
  const needsClock = clockPlace === 'nowhere' ? isOnTheClock : !data && (!isOnline || read.isError);
  // Figures that can't follow the day must not look like today's.
  const problem = isOnline ? readProblem(read) : noSignal();
  return (
    <ReadFrame palette={palette} problem={data ? problem : null} refetch={read.refetch}>
      <List
        palette={palette}
        scrollEnabled={!isOnMap}
        data={data ? blocksOf(data.widgets) : []}
        keyExtractor={({ id }) => id}
        // What fills a tall phone. All the rest follows while the member reads that, or a quick thumb would come to
        // an end that is none.
        initialNumToRender={6}
        windowSize={21}
        {...pull}
        contentContainerStyle={{ paddingTop: spacing.lg, gap: spacing.xl }}
        ListHeaderComponent={
          isClockAhead || needsClock ? (
            <View style={{ paddingHorizontal: spacing.lg }}>
              {isClockAhead ? <Clock palette={palette} /> : <WorkdayControl palette={palette} />}
            </View>
          ) : undefined
        }
        ListEmptyComponent={
          <ReadInstead palette={palette} read={read} couldNotLoad={t('mobile.dashboard.couldNotLoad')}>
            <EmptyState
              palette={palette}
              title={t('mobile.dashboard.nothingOnIt')}
              body={t('mobile.dashboard.emptyHint')}
            />
          </ReadInstead>
        }
        renderItem={({ item }) => (
          <PartOfPage palette={palette} block={item} currency={data?.currency} onInteracting={setOnMap} />
        )}
      />
    </ReadFrame>
  );
}

interface PartOfPageProps {
  palette: Palette;
  block: Block;
  currency: DashboardData['currency'];
  onInteracting: (active: boolean) => void;
}

function PartOfPage({ palette, block, currency = 'USD', onInteracting }: PartOfPageProps) {
  const { navigate } = useRouter();
  if (block.kind === 'stats') {
    return (
      <View style={{ paddingHorizontal: spacing.lg }}>
        <Stats palette={palette} stats={block.widgets} format={figuresIn(currency)} />
      </View>
    );
  }
  if (block.kind === 'actions') {
    return (
      <View style={{ paddingHorizontal: spacing.lg }}>
        <ActionRow pairs>
          {block.widgets.map(({ id, payload }) => (
            <Action
              key={id}
              palette={palette}
              icon="add"
              label={payload.label}
              onPress={() => isAppRoute(payload.route) && navigate(payload.route)}
            />
          ))}
        </ActionRow>
      </View>
    );
  }
  const { title, payload } = block.widget;
  return (
    <View style={{ gap: spacing.sm }}>
      {/* The clock says by itself what it is. */}
      {payload.kind !== 'clock' && (
        <Heading palette={palette} style={{ paddingHorizontal: spacing.lg }}>
          {title}
        </Heading>
      )}
      <View>
        <Widget
          palette={palette}
          payload={payload}
          currency={currency}
          onOpen={navigate}
          onInteracting={onInteracting}
        />
      </View>
    </View>
  );
}
