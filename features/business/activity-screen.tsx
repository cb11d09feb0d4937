import { Stack, useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { type ActivityKind, activityKindKey, sayActivity } from '@/rules';
import {
  Chips,
  EmptyState,
  formatDate,
  formatTime,
  ListRow,
  OlderRows,
  PagedList,
  type Palette,
  ReadFrame,
  SectionHeading,
  spacing,
  type,
  usePalette,
  useReadWhenShown,
} from '@/ui';
import { activityRoute, type FeedEntry, type FeedRow, useActivity } from './activity';

const EVERYTHING = 'all';

/** What has happened across the business, day by day. */
export function ActivityScreen() {
  const palette = usePalette();
  const t = useT();
  const [kind, setKind] = useState<string | null>(null);
  const feed = useActivity(kind);
  // The kinds to choose from stay in place while those of a choice are being read.
  const { kinds = [] } = useActivity(null);
  useReadWhenShown(feed);
  const labelOf = (each: string) => t(activityKindKey(each as ActivityKind));
  return (
    <>
      <Stack.Screen options={{ headerShown: true, title: t('activity.title') }} />
      <ReadFrame
        palette={palette}
        problem={feed.items.length > 0 ? readProblem(feed) : null}
        refetch={feed.refetch}
      >
        {kinds.length > 1 && (
          <View style={{ paddingHorizontal: spacing.lg, paddingVertical: spacing.md }}>
            <Chips
              palette={palette}
              label={t('activity.show')}
              value={kind ?? EVERYTHING}
              options={[
                { key: EVERYTHING, label: t('activity.everything') },
                ...kinds.map((each) => ({ key: each, label: labelOf(each) })),
              ]}
              onChange={(key) => setKind(key === EVERYTHING ? null : key)}
            />
          </View>
        )}
        <PagedList
          palette={palette}
          read={feed}
          filter={kind ?? EVERYTHING}
          row={(row, isLast) => (
            <EntryRow
              palette={palette}
              row={row}
              label={labelOf(row.entry.kind)}
              timezone={feed.timezone}
              last={isLast}
            />
          )}
          couldNotLoad={t('activity.loadError')}
          empty={<NothingYet palette={palette} seesAny={feed.kinds?.length !== 0} />}
          foot={<OlderRows palette={palette} read={feed} />}
        />
      </ReadFrame>
    </>
  );
}

function NothingYet({ palette, seesAny }: { palette: Palette; seesAny: boolean }) {
  const t = useT();
  return seesAny ? (
    <EmptyState
      palette={palette}
      title={t('activity.empty.nothingYet')}
      body={t('activity.empty.willAppear')}
    />
  ) : (
    <EmptyState
      palette={palette}
      title={t('activity.empty.nothingToShow')}
      body={t('activity.empty.noRecords')}
    />
  );
}

interface EntryRowProps {
  palette: Palette;
  row: FeedRow;
  label: string;
  timezone: string;
  last: boolean;
}

function EntryRow({ palette, row: { entry, day }, label, timezone, last }: EntryRowProps) {
  const t = useT();
  const router = useRouter();
  const href = activityRoute(entry);
  return (
    <>
      {day !== null && (
        <SectionHeading palette={palette}>{formatDate(day, { weekday: 'long' })}</SectionHeading>
      )}
      <ListRow
        palette={palette}
        title={sayActivity(t, entry.title)}
        subtitle={`${formatTime(entry.at, { timeZone: timezone })} · ${label}`}
        trailing={entry.detail ? <Detail palette={palette} detail={entry.detail} /> : undefined}
        last={last}
        onPress={href ? () => router.navigate(href) : undefined}
      />
    </>
  );
}

function Detail({ palette, detail }: { palette: Palette; detail: NonNullable<FeedEntry['detail']> }) {
  const t = useT();
  return (
    <Text
      numberOfLines={1}
      style={[type.label, { fontVariant: ['tabular-nums'], color: palette.mutedForeground }]}
    >
      {sayActivity(t, detail)}
    </Text>
  );
}
