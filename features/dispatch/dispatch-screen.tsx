import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { readTogether } from '@/data/reading/read-together';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  hasEnded,
  resolveStage,
  useWorkflowStages,
  type WorkflowStageMap,
} from '@/features/jobs/stages/workflow-stages';
import { useNow } from '@/features/planning/elapsed';
import { MINUTE_MS } from '@/rules';
import {
  Card,
  Heading,
  List,
  type Palette,
  PermittedScreen,
  ReadPage,
  spacing,
  type Tone,
  textIsLarge,
  type,
  usePalette,
  usePullToRefresh,
  useReadEachDay,
  useToday,
} from '@/ui';
import { type DispatchBoard, type DispatchJob, lateJobs, useDispatch, useDispatchMap } from './board';
import { DayMap } from './day-map';
import { DispatchRow } from './dispatch-row';
import { SendSomebody } from './send-somebody';

/** The office's view of today: what nobody is on yet, what runs late, and where everybody is. */
export const DispatchScreen = () => (
  <PermittedScreen permission="dispatch:read">
    <Dispatch />
  </PermittedScreen>
);

function Dispatch() {
  const palette = usePalette();
  const t = useT();
  const board = useDispatch(useToday());
  const stages = useWorkflowStages();
  const map = useDispatchMap();
  useReadEachDay(map);
  // The map is as old as the board, but the board stands without it. Without the stages nothing would seem late.
  const { refetch } = readTogether([board, stages, map]);
  const pull = usePullToRefresh({ ...board, refetch });
  return (
    <ReadPage
      palette={palette}
      read={{ ...readTogether([board, stages]), refetch }}
      couldNotLoad={t('mobile.dispatch.loadError')}
    >
      {() =>
        board.data &&
        stages.data && (
          <Board palette={palette} board={board.data} stages={stages.data} map={map} pull={pull} />
        )
      }
    </ReadPage>
  );
}

interface BoardProps {
  palette: Palette;
  board: DispatchBoard;
  stages: WorkflowStageMap;
  map: ReturnType<typeof useDispatchMap>;
  pull: ReturnType<typeof usePullToRefresh>;
}

type Line = { id: string } & ({ title: string } | { note: string } | { job: DispatchJob; isLate: boolean });

function Board({ palette, board, stages, map, pull }: BoardProps) {
  const t = useT();
  const router = useRouter();
  const canAssign = useMay('jobs:assign');
  const now = useNow(MINUTE_MS);
  const [sending, setSending] = useState<DispatchJob | null>(null);
  const [isOnMap, setOnMap] = useState(false);

  const unassigned = board.jobs.filter(
    (job) => job.assigneeNames.length === 0 && !hasEnded(stages, job.tradeConfigId, job.workflowStageKey),
  );
  const late = lateJobs(board, stages, now);
  const lines: Line[] = [
    { id: 'unassigned', title: t('schedule.dispatch.unassignedJobs') },
    ...unassigned.map((job) => ({ id: job.id, job, isLate: false })),
    ...(unassigned.length === 0 ? [{ id: 'assigned', note: t('mobile.dispatch.allAssigned') }] : []),
    { id: 'late', title: t('schedule.dispatch.lateJobs') },
    ...late.map((job) => ({ id: `late ${job.id}`, job, isLate: true })),
    ...(late.length === 0 ? [{ id: 'in time', note: t('mobile.dispatch.nothingLate') }] : []),
  ];
  const quiet = [type.body, { paddingHorizontal: spacing.lg, color: palette.mutedForeground }];

  return (
    <>
      <List
        palette={palette}
        scrollEnabled={!isOnMap}
        data={lines}
        keyExtractor={(line) => line.id}
        {...pull}
        ListHeaderComponent={
          <View style={{ gap: spacing.lg, padding: spacing.lg, paddingBottom: 0 }}>
            <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
              <Stat palette={palette} label={t('jobs.stats.today')} value={board.jobs.length} />
              <Stat
                palette={palette}
                label={t('schedule.dispatch.unassigned')}
                value={unassigned.length}
                tone="warn"
              />
              <Stat
                palette={palette}
                label={t('schedule.dispatch.lateJobs')}
                value={late.length}
                tone="bad"
              />
            </View>
            <View style={{ gap: spacing.sm }}>
              <Heading palette={palette}>{t('mobile.dispatch.mapTitle')}</Heading>
              <DayMap palette={palette} read={map} onInteracting={setOnMap} />
            </View>
          </View>
        }
        renderItem={({ item }) => {
          if ('title' in item) {
            return (
              <Heading
                palette={palette}
                style={{ paddingHorizontal: spacing.lg, paddingTop: spacing.xl, paddingBottom: spacing.xs }}
              >
                {item.title}
              </Heading>
            );
          }
          if ('note' in item) return <Text style={quiet}>{item.note}</Text>;
          const { job, isLate } = item;
          return (
            <DispatchRow
              palette={palette}
              job={job}
              stage={resolveStage(stages, job.tradeConfigId, job.workflowStageKey)}
              lateAt={isLate ? now : undefined}
              onPress={() => router.navigate(`/job/${job.id}`)}
              onSend={canAssign && !isLate ? () => setSending(job) : undefined}
            />
          );
        }}
        ListFooterComponent={
          <Text style={[type.caption, { padding: spacing.lg, color: palette.mutedForeground }]}>
            {t('mobile.dispatch.footnote')}
          </Text>
        }
      />
      {sending && (
        <SendSomebody key={sending.id} palette={palette} job={sending} onClose={() => setSending(null)} />
      )}
    </>
  );
}

interface StatProps {
  palette: Palette;
  label: string;
  value: number;
  /** Shows only when there is anything to count. */
  tone?: Tone;
}

function Stat({ palette, label, value, tone }: StatProps) {
  return (
    <Card
      palette={palette}
      tone={value > 0 ? tone : undefined}
      style={{ flexGrow: 1, flexBasis: textIsLarge() ? '100%' : 'auto', padding: spacing.md, gap: 0 }}
    >
      <Text style={[type.title, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>{value}</Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{label}</Text>
    </Card>
  );
}
