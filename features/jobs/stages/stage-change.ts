import { useMutation } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import {
  isWaiting,
  outboxSnapshot,
  performOrQueue,
  subscribeToOutbox,
  useGoingWrites,
  useSentLate,
} from '@/data/outbox';
import type { MessageKey } from '@/i18n';
import { feelFailure, feelSuccess } from '@/platform/haptics';
import { defaultStageColor } from '@/rules';
import type { ResolvedStage, WorkflowStageMap } from './workflow-stages';

export interface StageOption extends ResolvedStage {
  key: string;
}

/** The stages that a job of the trade goes through, in their order. */
export function stagesFor(stages: WorkflowStageMap | undefined, tradeConfigId: string | null): StageOption[] {
  const workflow = stages?.get(tradeConfigId ?? '') ?? [];
  return workflow.map(({ key, label, color }, position) => ({
    key,
    label,
    color: color || defaultStageColor(key, position),
  }));
}

/** The stages of which the service tells the customer, and what it tells. */
export const CUSTOMER_NOTICE_STAGES = new Map<string, MessageKey>([
  ['travelling', 'mobile.stagePicker.tellsOnWay'],
  ['on_site', 'mobile.stagePicker.tellsArrived'],
  ['completed', 'mobile.stagePicker.tellsDone'],
]);

/** The service completes a job only from the stage in which the member believes it to be. */
const COMPLETION_STAGE_KEYS = new Set(['completed', 'complete', 'done', 'finished']);

export interface StageChangeRequest {
  stageKey: string;
  stageLabel: string;
  /** The job's stage as the page shows it. */
  fromStageKey: string;
}

/** The stage to which the member has moved the job since it was read. */
export const useArrivedStage = (jobId: string): string | undefined =>
  useSentLate('job-stage', jobId).at(-1)?.stageKey;

export function useChangeStage(jobId: string) {
  const waitingKey = useSyncExternalStore(subscribeToOutbox, () => waitingStage(jobId));
  const goingKey = useGoingWrites('job-stage', jobId).at(-1)?.stageKey;
  const arrivedKey = useArrivedStage(jobId);
  const change = useMutation({
    mutationFn({ stageKey, stageLabel, fromStageKey }: StageChangeRequest) {
      const expectedStageKey =
        COMPLETION_STAGE_KEYS.has(stageKey) && (goingKey ?? arrivedKey ?? fromStageKey);
      return performOrQueue({
        kind: 'job-stage',
        jobId,
        labelKey: 'mobile.queueLabel.movedTo',
        labelValues: { stage: stageLabel },
        payload: { jobId, stageKey, ...(expectedStageKey && { expectedStageKey }) },
      });
    },
    onSuccess: feelSuccess,
    onError: feelFailure,
  });
  /**
   * Where the service will find the job: the page may still show the stage from before the member's last change. A
   * button doesn't change under the finger that has just pressed it.
   */
  const stageBefore = (shownKey: string) =>
    (change.isPending ? waitingKey : goingKey) ?? arrivedKey ?? shownKey;
  return { ...change, stageBefore, waitingKey };
}

/** The last stage that waits for a signal, if there is one. */
const waitingStage = (jobId: string): string | undefined =>
  outboxSnapshot()
    .flatMap((item) =>
      isWaiting(item) && item.jobId === jobId && 'stageKey' in item.payload ? item.payload.stageKey : [],
    )
    .at(-1);
