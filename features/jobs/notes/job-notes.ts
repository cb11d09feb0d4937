import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useSyncExternalStore } from 'react';
import { dataOf, supabase } from '@/data/backend';
import { keyedError } from '@/data/keyed-error';
import { isWaiting, outboxSnapshot, performOrQueue, subscribeToOutbox } from '@/data/outbox';
import { deleteRow } from '@/data/sending/delete-row';
import { useDraft } from '@/data/sending/use-draft';
import { refreshed, useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { jobNoteSchema, parseOrThrow } from '@/rules';

export interface JobNote {
  id: string;
  body: string;
  authorName: string;
  /** ISO 8601. */
  createdAt: string;
}

export const jobNotesKey = (jobId: string) => ['job-notes', jobId] as const;

const MOST_NOTES = 50;

/** The newest notes on the job, newest first. */
export function useJobNotes(jobId: string) {
  return useQuery({
    queryKey: jobNotesKey(jobId),
    queryFn: () => fetchJobNotes(jobId),
    enabled: jobId !== '',
  });
}

const NOTE_COLUMNS = 'id, body, author_name, created_at';

async function fetchJobNotes(jobId: string): Promise<JobNote[]> {
  const data = await supabase
    .from('job_notes')
    .select(NOTE_COLUMNS)
    .eq('job_id', jobId)
    .order('created_at', { ascending: false })
    .limit(MOST_NOTES)
    .then(dataOf);
  return data.map(toNote);
}

/** The same for several jobs at once, by their ids. */
export async function fetchNotesOfJobs(jobIds: string[]): Promise<Map<string, JobNote[]>> {
  const data = await supabase
    .from('jobs')
    .select(`id, job_notes(${NOTE_COLUMNS})`)
    .in('id', jobIds)
    .order('created_at', { referencedTable: 'job_notes', ascending: false })
    .limit(MOST_NOTES, { referencedTable: 'job_notes' })
    .then(dataOf);
  return new Map(data.map((job) => [job.id, job.job_notes.map(toNote)]));
}

interface NoteRow {
  id: string;
  body: string;
  author_name: string;
  created_at: string;
}

const toNote = ({ id, body, author_name, created_at }: NoteRow): JobNote => ({
  id,
  body,
  authorName: author_name,
  createdAt: created_at,
});

/** How many of the member's notes wait for a signal: the list has them once they are sent. */
export const useWaitingNotes = (jobId: string): number =>
  useSyncExternalStore(
    subscribeToOutbox,
    () =>
      outboxSnapshot().filter((item) => item.kind === 'job-note' && item.jobId === jobId && isWaiting(item))
        .length,
  );

/** What is being written and not sent yet. */
export const useNoteDraft = (jobId: string) => useDraft({ place: `job-note:${jobId}`, initial: '' });

const PREVIEW = 40;

export function useAddJobNote(jobId: string) {
  const client = useQueryClient();
  const { session, membership } = useSession();
  return useMutation({
    async mutationFn({ text, id }: { text: string; id: string }) {
      if (!session || !membership) throw keyedError('mobile.notReady.note', 'Not ready to add a note yet');
      const { body } = parseOrThrow(jobNoteSchema, { body: text });
      const preview = body.length > PREVIEW ? `${body.slice(0, PREVIEW)}…` : body;
      return performOrQueue({
        id,
        kind: 'job-note',
        jobId,
        labelKey: 'mobile.queueLabel.note',
        labelValues: { preview },
        payload: {
          jobId,
          businessId: membership.businessId,
          authorId: session.user.id,
          authorName: membership.fullName,
          body,
        },
      });
    },
    // Done once the list shows it: on a slow line the text would otherwise be gone for a while.
    onSuccess: ({ queued }) => (queued ? undefined : refreshed(client, [jobNotesKey(jobId)])),
  });
}

export function useDeleteJobNote(jobId: string) {
  const businessId = useSession().membership?.businessId;
  return useWrite({
    changes: 'job-note',
    id: jobId,
    async write(noteId: string) {
      if (!businessId) throw keyedError('mobile.notReady.yet', 'Not ready yet');
      await deleteRow('job_notes', { id: noteId, business_id: businessId });
    },
  });
}
