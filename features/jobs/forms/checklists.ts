import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { type AnswerPatch, useUnsentWrites } from '@/data/outbox';
import type { PlaceName } from '@/data/sending/places';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { MINUTE_MS } from '@/rules';
import { isSafetyFormFieldAnswered } from '@/rules/safety-form';
import { useAnswerWrite } from './answer-write';
import { findNamed, perJob } from './lists-of-jobs';
import { type ChecklistItem, readChecklistItems, withAnswers } from './questions';

export interface JobChecklist {
  id: string;
  name: string;
  items: ChecklistItem[];
}

export const jobChecklistsKey = (jobId: string) => ['job-checklists', jobId] as const;

/** The job's checklists, the oldest first, with the answers that the service doesn't have yet. */
export function useJobChecklists(jobId: string) {
  const unsent = useUnsentWrites('checklist-item', jobId);
  const read = useQuery({
    queryKey: jobChecklistsKey(jobId),
    queryFn: async () => (await fetchChecklistsOfJobs([jobId])).get(jobId) ?? [],
    enabled: jobId !== '',
  });
  const data = read.data?.map((checklist) => {
    const answers = unsent.filter(({ checklistId }) => checklistId === checklist.id);
    const given = answers.map(({ itemId, patch }) => ({ questionId: itemId, patch }));
    return { ...checklist, items: withAnswers(checklist.items, given) };
  });
  return { ...read, data };
}

/** For each of the jobs what is on it, also when that is nothing. */
export async function fetchChecklistsOfJobs(jobIds: string[]): Promise<Map<string, JobChecklist[]>> {
  const data = await supabase
    .from('job_checklists')
    .select('id, job_id, name, items')
    .in('job_id', jobIds)
    .order('created_at')
    .order('id')
    .then(dataOf);
  return perJob(jobIds, data, ({ id, name, items }) => ({ id, name, items: readChecklistItems(items) }));
}

export interface ChecklistTemplateSummary {
  id: string;
  name: string;
  itemCount: number;
}

const TEMPLATES_FRESH = 10 * MINUTE_MS;

export function useChecklistTemplates() {
  const businessId = useSession().membership?.businessId ?? '';
  return useQuery({
    queryKey: ['checklist-templates', businessId],
    queryFn: () => fetchTemplates(businessId),
    enabled: businessId !== '',
    staleTime: TEMPLATES_FRESH,
  });
}

async function fetchTemplates(businessId: string): Promise<ChecklistTemplateSummary[]> {
  const data = await supabase
    .from('checklist_templates')
    .select('id, name, items')
    .eq('business_id', businessId)
    .order('name')
    .order('id')
    .then(dataOf);
  return data.map(({ id, name, items }) => ({ id, name, itemCount: readChecklistItems(items).length }));
}

interface ChecklistAnswer {
  checklistId: string;
  itemId: string;
  patch: AnswerPatch;
  /** That of an earlier attempt. */
  id?: string;
}

export const useSetChecklistItem = (jobId: string) =>
  useAnswerWrite<ChecklistAnswer, 'checklist-item'>({
    jobId,
    describe: ({ checklistId, itemId, patch }, businessId) => ({
      kind: 'checklist-item',
      labelKey: 'mobile.queueLabel.checklistAnswer',
      payload: { businessId, checklistId, itemId, patch },
    }),
  });

/** One of the business's own, or one written on the spot. */
export type NewChecklist = { name: string } & ({ templateId: string } | { items: ChecklistItem[] });

export const useAttachChecklist = (jobId: string, place: PlaceName) =>
  useWrite({
    changes: 'job-checklist',
    id: jobId,
    write: (list: NewChecklist) =>
      apiPost<void>(
        `/api/mobile/jobs/${pathId(jobId)}/checklists`,
        'templateId' in list ? { templateId: list.templateId } : list,
      ),
    place,
    once: {
      find: ({ name }) => findNamed('job_checklists', jobId, name),
      answer: () => undefined,
    },
  });

export const useDetachChecklist = (jobId: string) =>
  useWrite({
    changes: 'job-checklist',
    id: jobId,
    write: ({ id }: { id: string; name: string }) =>
      apiDelete(`/api/mobile/jobs/${pathId(jobId)}/checklists/${pathId(id)}`),
  });

export function checklistProgress(items: readonly ChecklistItem[]): { done: number; total: number } {
  return { done: items.filter(isSafetyFormFieldAnswered).length, total: items.length };
}
