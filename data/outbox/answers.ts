import { dataOf, supabase } from '../backend';
import type { Json } from '../database.types';
import { isRecord } from '../is-record';
import type { AnswerPatch, OperationPayloads } from './item';
import { type Guard, guardsOf } from './list-guards';
import { ChangeIgnored, ListGone } from './operation-errors';

/** A row that holds a list of questions, each with its answer. */
interface AnswerList {
  column: string;
  read(): Promise<Json>;
  /** Stores the list if the row still meets the guards; tells whether it was stored. */
  write(list: Json, guards: Guard[]): Promise<boolean>;
}

export async function answerChecklist(
  payload: OperationPayloads['checklist-item'],
  signal: AbortSignal,
): Promise<void> {
  const row = { id: payload.checklistId, business_id: payload.businessId };
  await answer(payload.itemId, payload.patch, {
    column: 'items',
    async read() {
      const stored = supabase.from('job_checklists').select('items').match(row);
      const found = dataOf(await stored.abortSignal(signal).maybeSingle());
      if (found) return found.items;
      throw new ListGone('That checklist is no longer on the job.', 'mobile.queue.checklistGone');
    },
    async write(items, guards) {
      let update = supabase.from('job_checklists').update({ items }).match(row);
      for (const guard of guards) update = update.filter(...guard);
      return dataOf(await update.select('id').abortSignal(signal)).length > 0;
    },
  });
}

export async function answerSafetyForm(
  payload: OperationPayloads['safety-field'],
  signal: AbortSignal,
): Promise<void> {
  const row = { id: payload.formId, business_id: payload.businessId };
  await answer(payload.fieldId, payload.patch, {
    column: 'fields',
    async read() {
      const stored = supabase.from('job_safety_forms').select('fields').match(row);
      const found = dataOf(await stored.abortSignal(signal).maybeSingle());
      if (found) return found.fields;
      throw new ListGone('That form is no longer on the job.', 'mobile.queue.formGone');
    },
    async write(fields, guards) {
      let update = supabase.from('job_safety_forms').update({ fields }).match(row);
      for (const guard of guards) update = update.filter(...guard);
      return dataOf(await update.select('id').abortSignal(signal)).length > 0;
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
    const questions = Array.isArray(stored) ? stored : [];
    const answered = questions.map((question) =>
      isRecord(question) && question.id === id ? { ...question, ...patch } : question,
    );
    if (await list.write(answered, guardsOf(list.column, stored))) return;
  }
}
