import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { dataOf, supabase } from '@/data/backend';
import { useSession } from '@/data/session';
import { DONE_STAGE_KEYS, defaultStageColor, HOUR_MS, type WorkflowStage } from '@/rules';

/** The stages of each trade configuration, in their order. */
export type WorkflowStageMap = ReadonlyMap<string, readonly WorkflowStage[]>;

export interface ResolvedStage {
  label: string;
  /** Written "#rrggbb". */
  color: string;
}

/** As the business has stored them. What holds for stages, default colours too, is in `rules/stages.ts`. */
export function useWorkflowStages() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['workflow-stages', businessId],
    queryFn: () => fetchWorkflowStages(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: HOUR_MS,
  });
}

export async function fetchWorkflowStages(businessId: string): Promise<WorkflowStageMap> {
  const data = await supabase
    .from('trade_configs')
    .select('id, workflow_stages')
    .eq('business_id', businessId)
    .then(dataOf);
  return new Map(data.map((trade) => [trade.id, readStages(trade.workflow_stages)]));
}

const storedStage = z.looseObject({
  key: z.string(),
  label: z.string(),
  order: z.number().optional().catch(undefined),
  color: z.string().optional().catch(undefined),
});

function readStages(stored: unknown): WorkflowStage[] {
  if (!Array.isArray(stored)) return [];
  const stages = stored.flatMap((stage) => storedStage.safeParse(stage).data ?? []);
  return stages.sort((a, b) => (a.order ?? 0) - (b.order ?? 0));
}

/** How a job's stage is shown; nothing for a stage that its workflow doesn't know, or no longer. */
export function resolveStage(
  stages: WorkflowStageMap | undefined,
  tradeConfigId: string | null | undefined,
  key: string,
): ResolvedStage | undefined {
  const workflow = stages?.get(tradeConfigId ?? '') ?? [];
  const position = workflow.findIndex((stage) => stage.key === key);
  const stage = workflow[position];
  return stage && { label: stage.label, color: stage.color || defaultStageColor(key, position) };
}

const ENDS: readonly string[] = [...DONE_STAGE_KEYS, 'cancelled'];

/** Whether a job in that stage is over, done or cancelled: it asks for nobody any more. */
export function hasEnded(
  stages: WorkflowStageMap | undefined,
  tradeConfigId: string | null | undefined,
  key: string,
): boolean {
  const workflow = stages?.get(tradeConfigId ?? '') ?? [];
  return ENDS.includes(key) || workflow.some((stage) => stage.key === key && stage.isTerminal === true);
}

/** The stages of all workflows, each key once; where workflows name it differently, the last one's label holds. */
export function stageLabels(stages: WorkflowStageMap | undefined): Map<string, string> {
  const all = [...(stages?.values() ?? [])].flat();
  return new Map(all.map((stage) => [stage.key, stage.label]));
}
