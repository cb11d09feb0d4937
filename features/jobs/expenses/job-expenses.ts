import { useQuery } from '@tanstack/react-query';
import { apiDelete, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { supabase } from '@/data/backend';
import { touchedBy } from '@/data/data-sets';
import { useFileSending } from '@/data/file-sending';
import { readAll } from '@/data/read-all';
import { useWrite } from '@/data/use-write';

/** Money spent for a job. */
export interface JobExpense {
  id: string;
  description: string;
  /** In major units. */
  amount: number;
  /** ISO 8601. */
  createdAt: string;
}

export type NewExpense = Pick<JobExpense, 'description' | 'amount'>;

/** The oldest first. */
export const useJobExpenses = (jobId: string) =>
  useQuery({
    queryKey: ['job-expenses', jobId],
    queryFn: () => fetchJobExpenses(jobId),
    enabled: jobId !== '',
  });

async function fetchJobExpenses(jobId: string): Promise<JobExpense[]> {
  const rows = await readAll(() =>
    supabase
      .from('job_expenses')
      .select('id, description, amount, created_at')
      .eq('job_id', jobId)
      .order('created_at')
      .order('id'),
  );
  return rows.map(({ id, description, amount, created_at: createdAt }) => ({
    id,
    description,
    amount,
    createdAt,
  }));
}

const pathOf = (jobId: string) => `/api/mobile/jobs/${pathId(jobId)}/expenses`;

/** `mayBeDone`: the app ended while this one was being sent. */
export const useAddJobExpense = (jobId: string, { mayBeDone = false } = {}) =>
  useWrite({
    changes: 'job-expense',
    id: jobId,
    write: (expense: NewExpense) => apiPost(pathOf(jobId), expense),
    once: {
      draft: `job-expense:${jobId}`,
      find: (expense) => findExpenses(jobId, expense),
      answer: () => null,
      mayBeDone,
    },
  });

async function findExpenses(jobId: string, expense: NewExpense): Promise<string[]> {
  const { data, error } = await supabase
    .from('job_expenses')
    .select('id')
    .match({ job_id: jobId, ...expense });
  if (error) throw error;
  return data.map(({ id }) => id);
}

/** Sends expenses with the photos of their receipts, which are slow. */
export const useExpensesWithReceipts = (jobId: string) =>
  useFileSending({
    record: `job-expenses:${jobId}`,
    path: pathOf(jobId),
    part: 'receipt',
    refresh: touchedBy('job-expense', jobId),
    makes: (_receipt, { description = '', amount }) => ({
      table: 'job_expenses',
      match: { job_id: jobId, description, amount: Number(amount) },
    }),
  });

/** Takes the expense off the job. */
export const useDeleteJobExpense = (jobId: string) =>
  useWrite({
    changes: 'job-expense',
    id: jobId,
    write: (expenseId: string) => apiDelete(`${pathOf(jobId)}/${pathId(expenseId)}`),
  });
