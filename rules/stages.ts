import { type KeyedMessage, message } from '@/i18n';
import { freeKey, keyFromLabel } from './label-keys';

/** One stage of a business's workflow, as stored. Old rows may lack `order`: their place in the list counts. */
export interface WorkflowStage {
  key: string;
  label: string;
  order?: number;
  color?: string;
  requiresPhoto?: boolean;
  isTerminal?: boolean;
}

/** A stage as the workflow editor hands it over; one added in this edit has no key yet. */
export interface StageInput extends Omit<WorkflowStage, 'key' | 'order'> {
  key?: string | null;
}

export const DONE_STAGE_KEYS = ['completed', 'invoiced', 'paid', 'archived'] as const;

const STAGE_COLORS = new Map([
  ['scheduled', '#007a55'],
  ['confirmed', '#007a55'],
  ['archived', '#007a55'],
  ['travelling', '#f59e0b'],
  ['on_site', '#f59e0b'],
  ['paused', '#e7000b'],
  ['waiting_parts', '#e7000b'],
  ['completed', '#22c55e'],
  ['invoiced', '#22c55e'],
  ['paid', '#22c55e'],
]);

const STAGE_PALETTE = [
  '#3b82f6',
  '#8b5cf6',
  '#ec4899',
  '#f59e0b',
  '#10b981',
  '#06b6d4',
  '#f43f5e',
  '#84cc16',
] as const;

/** The colour of a stage that has none of its own; `position` counts from 0 in its workflow. */
export function defaultStageColor(key: string | null | undefined, position: number): string {
  return STAGE_COLORS.get(key ?? '') ?? STAGE_PALETTE[position % STAGE_PALETTE.length] ?? STAGE_PALETTE[0];
}

/** The stages in which the work has not begun: the first two, unless one of them ends the workflow. */
export function notStartedStageKeys(stages: readonly WorkflowStage[]): string[] {
  return openStageKeys(stages.filter((stage, index) => (stage.order ?? index + 1) <= 2));
}

export function openStageKeys(stages: readonly WorkflowStage[]): string[] {
  return stages.filter((stage) => !stage.isTerminal).map((stage) => stage.key);
}

export function stageKeyFromLabel(label: string): string {
  return keyFromLabel(label, 'stage');
}

interface BuiltWorkflow {
  stages: WorkflowStage[];
  error: KeyedMessage | null;
}

/** Turns the edited list into a stored workflow, in which a stage keeps its key however it is renamed. */
export function buildWorkflowStages(
  edited: readonly StageInput[],
  keysInUse: ReadonlySet<string>,
  current: readonly WorkflowStage[],
): BuiltWorkflow {
  const retained = edited.filter((stage) => stage.label.trim() !== '');
  const taken = new Set(retained.flatMap((stage) => stage.key || []));
  const error = findWorkflowProblem(
    retained,
    current.filter((stage) => keysInUse.has(stage.key) && !taken.has(stage.key)),
  );
  if (error) return { stages: [], error };

  const stages = retained.map((stage, index): WorkflowStage => {
    const key = stage.key ?? freeKey(stageKeyFromLabel(stage.label), taken);
    taken.add(key);
    return {
      key,
      label: stage.label.trim(),
      order: index + 1,
      ...(stage.color && { color: stage.color }),
      ...(stage.requiresPhoto && { requiresPhoto: true }),
      ...(stage.isTerminal && { isTerminal: true }),
    };
  });
  return { stages, error: null };
}

function findWorkflowProblem(
  retained: readonly StageInput[],
  removedInUse: readonly WorkflowStage[],
): KeyedMessage | null {
  if (retained.length === 0) return message('errors.workflow.needsAStage');
  if (!retained.some((stage) => stage.isTerminal)) return message('errors.workflow.needsAnEndingStage');
  if (removedInUse.length === 0) return null;
  const stages = removedInUse.map((stage) => stage.label).join(', ');
  return removedInUse.length === 1
    ? message('errors.workflow.moveJobsOutOne', { stages })
    : message('errors.workflow.moveJobsOutMany', { stages });
}
