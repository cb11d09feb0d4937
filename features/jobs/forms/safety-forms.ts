import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiGet, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { keyedError } from '@/data/keyed-error';
import { type AnswerPatch, countUnsentWrites, useUnsentWrites } from '@/data/outbox';
import { signedLinks } from '@/data/reading/signed-links';
import { countDrafts } from '@/data/sending/draft-store';
import type { PlaceName } from '@/data/sending/places';
import { countSendingFiles } from '@/data/sending/sending-files';
import { useFileSending } from '@/data/sending/use-file-sending';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { storedSession } from '@/data/session/stored-session';
import type { Position } from '@/platform/location';
import { MINUTE_MS } from '@/rules';
import { useAnswerWrite } from './answer-write';
import { findNamed, perJob } from './lists-of-jobs';
import { readSafetyFormFields, type SafetyFormField, withAnswers } from './questions';

export interface JobSafetyForm {
  id: string;
  name: string;
  fields: SafetyFormField[];
  /** ISO 8601; null as long as none was made. */
  pdfGeneratedAt: string | null;
}

export const jobSafetyFormsKey = (jobId: string) => ['job-safety-forms', jobId] as const;

/** The job's safety forms, the oldest first, with the answers that the service doesn't have yet. */
export function useJobSafetyForms(jobId: string) {
  const unsent = useUnsentWrites('safety-field', jobId);
  const read = useQuery({
    queryKey: jobSafetyFormsKey(jobId),
    queryFn: async () => (await fetchSafetyFormsOfJobs([jobId])).get(jobId) ?? [],
    enabled: jobId !== '',
  });
  const data = read.data?.map((form) => {
    const answers = unsent.filter(({ formId }) => formId === form.id);
    const given = answers.map(({ fieldId, patch }) => ({ questionId: fieldId, patch }));
    return { ...form, fields: withAnswers(form.fields, given) };
  });
  return { ...read, data };
}

/** For each of the jobs what is on it, also when that is nothing. */
export async function fetchSafetyFormsOfJobs(jobIds: string[]): Promise<Map<string, JobSafetyForm[]>> {
  const data = await supabase
    .from('job_safety_forms')
    .select('id, job_id, name, fields, pdf_generated_at')
    .in('job_id', jobIds)
    .order('created_at')
    .order('id')
    .then(dataOf);
  return perJob(jobIds, data, ({ id, name, fields, pdf_generated_at: pdfGeneratedAt }) => ({
    id,
    name,
    fields: readSafetyFormFields(fields),
    pdfGeneratedAt,
  }));
}

export interface SafetyFormTemplateSummary {
  id: string;
  name: string;
  fieldCount: number;
}

const TEMPLATES_FRESH = 10 * MINUTE_MS;

export function useSafetyFormTemplates() {
  const businessId = useSession().membership?.businessId ?? '';
  return useQuery({
    queryKey: ['safety-form-templates', businessId],
    queryFn: () => fetchTemplates(businessId),
    enabled: businessId !== '',
    staleTime: TEMPLATES_FRESH,
  });
}

async function fetchTemplates(businessId: string): Promise<SafetyFormTemplateSummary[]> {
  const data = await supabase
    .from('safety_form_templates')
    .select('id, name, fields')
    .eq('business_id', businessId)
    .order('name')
    .order('id')
    .then(dataOf);
  return data.map(({ id, name, fields }) => ({ id, name, fieldCount: readSafetyFormFields(fields).length }));
}

const LINKS_FRESH = 30 * MINUTE_MS;
const NO_LINKS: ReadonlyMap<string, string> = new Map();

/** Links to the photos among the answers, by their paths in the store; those that fail are left out. */
export function useSafetyFormPhotoUrls(forms: readonly JobSafetyForm[] = []): ReadonlyMap<string, string> {
  const paths = forms
    .flatMap(({ fields }) =>
      fields.flatMap(({ type, photoStoragePath: path }) => (type === 'photo' && path) || []),
    )
    .sort();
  const { data = NO_LINKS } = useQuery({
    queryKey: ['safety-form-photo-urls', paths],
    queryFn: () => signedLinks('safety-form-photos', paths),
    enabled: paths.length > 0,
    staleTime: LINKS_FRESH,
  });
  return data;
}

interface SafetyFormAnswer {
  formId: string;
  fieldId: string;
  patch: AnswerPatch;
  /** That of an earlier attempt. */
  id?: string;
}

export const useSetSafetyFormField = (jobId: string) =>
  useAnswerWrite<SafetyFormAnswer, 'safety-field'>({
    jobId,
    describe: ({ formId, fieldId, patch }, businessId) => ({
      kind: 'safety-field',
      labelKey: 'mobile.queueLabel.safetyAnswer',
      payload: { businessId, formId, fieldId, patch },
    }),
  });

const formPath = (jobId: string, formId: string) =>
  `/api/mobile/jobs/${pathId(jobId)}/safety-forms/${pathId(formId)}`;
const fieldPath = (jobId: string, { formId, fieldId }: { formId: string; fieldId: string }) =>
  `${formPath(jobId, formId)}/fields/${pathId(fieldId)}`;

/** What is kept on the phone for a form, or for one of its questions, is filed under this. */
export const placeOf = (formId: string, fieldId = '') => `safety-form:${formId}:${fieldId}` as const;

/** Sends a photo as the answer, unless a colleague has given another one than the member has seen. */
export const useAnswerSafetyFormPhoto = (jobId: string, formId: string, field: SafetyFormField) =>
  useFileSending({
    place: `${placeOf(formId, field.id)}:${jobId}`,
    path: `${fieldPath(jobId, { formId, fieldId: field.id })}/photo`,
    part: 'photo',
    refresh: [jobSafetyFormsKey(jobId), ['safety-form-photo-urls']],
    makes: () => ({ formId, fieldId: field.id }),
    before: field.photoStoragePath ? [field.photoStoragePath] : [],
  });

export const useAnswerSafetyFormLocation = (jobId: string) =>
  useWrite({
    changes: 'job-safety-form',
    id: jobId,
    write: ({ formId, fieldId, ...fix }: { formId: string; fieldId: string } & Position) =>
      apiPost(`${fieldPath(jobId, { formId, fieldId })}/location`, fix),
  });

/** One of the business's own, or one written on the spot. */
export type NewSafetyForm = { name: string } & ({ templateId: string } | { fields: SafetyFormField[] });

export const useAttachSafetyForm = (jobId: string, place: PlaceName) =>
  useWrite({
    changes: 'job-safety-form',
    id: jobId,
    write: (form: NewSafetyForm) =>
      apiPost<void>(
        `/api/mobile/jobs/${pathId(jobId)}/safety-forms`,
        'templateId' in form ? { templateId: form.templateId } : form,
      ),
    place,
    once: {
      find: ({ name }) => findNamed('job_safety_forms', jobId, name),
      answer: () => undefined,
    },
  });

export const useDetachSafetyForm = (jobId: string) =>
  useWrite({
    changes: 'job-safety-form',
    id: jobId,
    write: ({ id }: { id: string; name: string }) => apiDelete(formPath(jobId, id)),
  });

export const useGenerateSafetyFormPdf = (jobId: string) =>
  useWrite({
    changes: 'job-safety-form',
    id: jobId,
    async write(formId: string) {
      await checkWhole(formId);
      return apiPost(`${formPath(jobId, formId)}/pdf`, {});
    },
  });

/** The service makes the document of the answers that it has, and it must not lack one that the member gave. */
async function checkWhole(formId: string): Promise<void> {
  const userId = (await storedSession())?.user.id ?? '';
  const place = placeOf(formId);
  const unsent = await Promise.all([
    countUnsentWrites('safety-field', (answer) => answer.formId === formId),
    countDrafts(userId, place),
    countSendingFiles(userId, place),
  ]);
  const count = unsent.reduce((sum, some) => sum + some, 0);
  if (count === 0) return;
  const key = count === 1 ? 'mobile.offline.waitingOne' : 'mobile.offline.waitingMany';
  throw keyedError(key, 'Some answers have not been sent yet', { count });
}

/** Empty when no PDF is on file. */
export async function fetchSafetyFormPdfUrl(jobId: string, formId: string): Promise<string> {
  const answer = await apiGet<{ url?: string } | null>(`${formPath(jobId, formId)}/pdf`);
  return answer?.url ?? '';
}
