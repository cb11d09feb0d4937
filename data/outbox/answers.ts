import { supabase } from '../backend';
import type { Json } from '../database.types';
import { dataOf } from './backend-answer';
import type { AnswerPatch, OperationPayloads } from './item';
import { ChangeIgnored, NothingMatched } from './operation-errors';

/** A filter's value travels in the address, which servers take only up to some 8000 characters. */
const LONGEST_FILTER = 6000;

/** A row that holds a list of questions, each with its answer. */
interface AnswerList {
  read(): Promise<Json>;
  /** Stores the list, when `seen` is given only over that one; tells whether it was stored. */
  write(list: Json, seen?: string): Promise<boolean>;
}

export async function answerChecklist(payload: OperationPayloads['checklist-item']): Promise<void> {
  const row = { id: payload.checklistId, business_id: payload.businessId };
  await answer(payload.itemId, payload.patch, {
    async read() {
      const found = dataOf(await supabase.from('job_checklists').select('items').match(row).maybeSingle());
      if (found) return found.items;
      throw new NothingMatched('That checklist is no longer on the job.', 'mobile.queue.checklistGone');
    },
    async write(items, seen) {
      const update = supabase.from('job_checklists').update({ items }).match(row);
      return dataOf(await (seen ? update.eq('items', seen) : update).select('id')).length > 0;
    },
  });
}

export async function answerSafetyForm(payload: OperationPayloads['safety-field']): Promise<void> {
  const row = { id: payload.formId, business_id: payload.businessId };
  await answer(payload.fieldId, payload.patch, {
    async read() {
      const found = dataOf(await supabase.from('job_safety_forms').select('fields').match(row).maybeSingle());
      if (found) return found.fields;
      throw new NothingMatched('That form is no longer on the job.', 'mobile.queue.formGone');
    },
    async write(fields, seen) {
      const update = supabase.from('job_safety_forms').update({ fields }).match(row);
      return dataOf(await (seen ? update.eq('fields', seen) : update).select('id')).length > 0;
    },
  });
}

/**
 * Merges one answer into the stored list. The list is written only over the one that was read, so an answer
 * that another phone stores in between survives.
 */
async function answer(id: string, patch: AnswerPatch, list: AnswerList): Promise<void> {
  let seen: string | undefined;
  for (;;) {
    const stored = await list.read();
    const text = JSON.stringify(stored);
    // Nobody else has changed it, and still it wasn't written.
    if (text === seen) throw new ChangeIgnored('The list may not be changed', 'mobile.jobEdit.noPermission');
    seen = text;
    const guarded = Array.isArray(stored) && encodeURIComponent(text).length <= LONGEST_FILTER;
    const questions = Array.isArray(stored) ? stored : [];
    const answered = questions.map((question) =>
      isRecord(question) && question.id === id ? { ...question, ...patch } : question,
    );
    if (await list.write(answered, guarded ? text : undefined)) return;
  }
}

const isRecord = (value: Json): value is { [key: string]: Json | undefined } =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
