import { useIsFocused } from 'expo-router';
import { type ReactNode, useContext, useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { describeError } from '@/data/describe-error';
import { noSignal, type Read, type ReadState, type Refetch, readProblem } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import { watchAppState } from '@/platform/app-state';
import { BottomIsClear, useBottomInset } from './bottom-edge';
import { Button } from './button';
import { ErrorText } from './forms/field';
import { LatestRead, NOTHING_READ } from './latest-read';
import { EmptyState, Loading } from './notice';
import { Screen } from './screen';
import { type Palette, spacing, touch, type } from './theme/theme';

type Refetchable = ReadState & { refetch: Refetch };

/** Reads again whenever the screen is shown again and when the app comes back to the front: others go on working. */
export function useReadWhenShown({ isPending, fetchStatus, refetch }: Refetchable): void {
  const inFront = useIsFocused();
  const wasShown = useRef(false);
  const readAgain = useEffectEvent(() => {
    // What can't be read yet, for want of an id or the like, begins by itself.
    if (!isPending || fetchStatus !== 'idle') void refetch({ cancelRefetch: false });
  });
  useEffect(() => {
    if (!inFront) return;
    // What has just been opened is being read anyway.
    if (wasShown.current) readAgain();
    wasShown.current = true;
    return watchAppState((active) => active && readAgain());
  }, [inFront]);
}

interface ReadInsteadProps {
  palette: Palette;
  read: Refetchable;
  /** Says that nothing could be read; the reason stands below. */
  couldNotLoad: string;
  /** What to say when there is nothing to read. */
  children: ReactNode;
}

/** Takes the place of data that is on its way, could not be read, or does not exist. */
export function ReadInstead({ palette, read, couldNotLoad, children }: ReadInsteadProps) {
  const problem = readProblem(read);
  if (problem) {
    return (
      <EmptyState
        palette={palette}
        title={couldNotLoad}
        body={describeError(problem)}
        action={<TryAgain palette={palette} refetch={read.refetch} />}
      />
    );
  }
  return read.isPending ? <Loading palette={palette} /> : children;
}

function TryAgain({ palette, refetch, quiet }: { palette: Palette; refetch: Refetch; quiet?: boolean }) {
  const t = useT();
  return (
    <Button
      palette={palette}
      label={t('common.errorPage.retry')}
      {...(quiet && { variant: 'quiet', size: 'small', inline: true })}
      onPress={() => void refetch()}
    />
  );
}

interface ReadFrameProps {
  palette: Palette;
  /** Why what is shown could not be refreshed. */
  problem: Error | null;
  refetch: Refetch;
  children: ReactNode;
}

/** Keeps in sight what there is, and tells below it why that is not the latest. */
export function ReadFrame({ palette, problem, refetch, children }: ReadFrameProps) {
  const bottom = useBottomInset();
  const isClear = useContext(BottomIsClear);
  return (
    <View style={{ flex: 1, backgroundColor: palette.background }}>
      <BottomIsClear value={isClear || problem !== null}>
        <View style={{ flex: 1 }}>{children}</View>
      </BottomIsClear>
      {problem && (
        <View style={[styles.bar, { paddingBottom: spacing.sm + bottom, borderTopColor: palette.border }]}>
          <Reason palette={palette} problem={problem} refetch={refetch} />
        </View>
      )}
    </View>
  );
}

function Reason({ palette, problem, refetch }: { palette: Palette; problem: Error; refetch: Refetch }) {
  return (
    <View style={styles.reason}>
      <View style={{ flex: 1 }}>
        <ErrorText palette={palette} message={describeError(problem)} />
      </View>
      <TryAgain quiet palette={palette} refetch={refetch} />
    </View>
  );
}

interface ReadPageProps<Data> {
  palette: Palette;
  /** Its data may come from elsewhere until the record itself has been read. */
  read: Read<Data>;
  couldNotLoad: string;
  /** Says that there is no such record; for a page that shows one. Its title is `couldNotLoad` unless it has its own. */
  missing?: { title?: string; body: string };
  children: (data: NonNullable<Data>) => ReactNode;
}

/** A page made of what one read gives, in each of its states. A form on it is saved over the latest only. */
export function ReadPage<Data>(props: ReadPageProps<Data>) {
  const { palette, read, couldNotLoad, missing, children } = props;
  useReadWhenShown(read);
  const { latest, problem } = useLatestRead(read);

  if (read.data === undefined || read.data === null) {
    return (
      <Screen palette={palette} centred>
        <ReadInstead palette={palette} read={read} couldNotLoad={couldNotLoad}>
          {missing && <EmptyState palette={palette} title={couldNotLoad} {...missing} />}
        </ReadInstead>
      </Screen>
    );
  }
  return (
    <ReadFrame palette={palette} problem={problem} refetch={read.refetch}>
      <LatestRead value={latest}>{children(read.data)}</LatestRead>
    </ReadFrame>
  );
}

interface ReadMeanwhileProps {
  palette: Palette;
  read: Read<unknown>;
  children: ReactNode;
}

/** A form that can be filled in while this is being read, and is sent only after that. */
export function ReadMeanwhile({ palette, read, children }: ReadMeanwhileProps) {
  useReadWhenShown(read);
  const { latest, problem } = useLatestRead(read);
  return (
    <ReadFrame palette={palette} problem={problem} refetch={read.refetch}>
      <LatestRead value={latest}>{children}</LatestRead>
    </ReadFrame>
  );
}

/** For forms on a record's page that don't lie over the record: they go without a signal, too. */
export const ApartFromRecord = ({ children }: { children: ReactNode }) => (
  <LatestRead value={NOTHING_READ}>{children}</LatestRead>
);

/**
 * What a form on this read's data has to wait for: the read itself, and those of the page around it. And why the page
 * could not be read, unless something on it tells that.
 */
function useLatestRead(read: Read<unknown>) {
  const [isLatest, setLatest] = useState(false);
  if (!isLatest && read.isFetchedAfterMount && !read.isError) setLatest(true);
  const outer = useContext(LatestRead);
  // A problem stands below the data already; without a signal there is none as long as something can be shown.
  const [told, setTold] = useState<readonly string[]>([]);
  const problem = readProblem(read);
  const isUntold = !problem && read.fetchStatus === 'paused';
  const own = { isLatest, problem: isUntold ? noSignal() : null };
  const latest = {
    ...(outer.isLatest ? own : outer),
    records: [...outer.records, read.data],
    async readAgain() {
      const readings = [outer.readAgain(), read.refetch({ throwOnError: true })] as const;
      const [around, { data }] = await Promise.all(readings);
      return [...around, data];
    },
    noteTold(reason: string) {
      const forget = outer.noteTold(reason);
      setTold((reasons) => [...reasons, reason]);
      return () => {
        forget();
        setTold((reasons) => reasons.filter((_, at) => at !== reasons.indexOf(reason)));
      };
    },
  };
  return { latest, problem: problem && told.includes(describeError(problem)) ? null : problem };
}

interface ReadSectionProps<Data> {
  palette: Palette;
  read: Read<Data>;
  /** In a card of list rows, which run from edge to edge. */
  rows?: boolean;
  children: (data: Data) => ReactNode;
}

/** A part of a page with data of its own, in each of its states. */
export function ReadSection<Data>({ palette, read, rows = false, children }: ReadSectionProps<Data>) {
  useReadWhenShown(read);
  const { latest, problem } = useLatestRead(read);
  const t = useT();
  return (
    <>
      {read.data !== undefined && <LatestRead value={latest}>{children(read.data)}</LatestRead>}
      {problem && (
        <View style={rows && { paddingHorizontal: spacing.lg, paddingBottom: spacing.md }}>
          {read.fetchStatus === 'paused' ? (
            // It goes on by itself, and a page of many sections must not shout in every one.
            <Text role="status" style={[type.body, { color: palette.mutedForeground }]}>
              {t('mobile.waiting.waitingForSignal')}
            </Text>
          ) : (
            <Reason palette={palette} problem={problem} refetch={read.refetch} />
          )}
        </View>
      )}
      <StillReading palette={palette} read={read} />
    </>
  );
}

/** Stands where more is to come. */
export function StillReading({ palette, read }: { palette: Palette; read: ReadState }) {
  if (!read.isPending || readProblem(read)) return null;
  return (
    <View style={{ height: touch.min }}>
      <Loading palette={palette} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.sm,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  reason: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
});
