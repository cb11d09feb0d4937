import { useMutation } from '@tanstack/react-query';
import { useChangeAssignees } from '@/features/jobs/assignable-members';
import { fetchJobDetail } from '@/features/jobs/job-detail';
import { translateNow } from '@/i18n';
import { ask } from '@/platform/dialogs';

export interface Chosen {
  id: string;
  name: string;
}

/**
 * Puts one member on the job in place of whoever is on it. The board may be older than a colleague's choice: then
 * it asks first, and gives null when that choice is to stay.
 */
export function useSendMember(jobId: string) {
  const change = useChangeAssignees(jobId);
  return useMutation({
    async mutationFn({ id }: Chosen) {
      const job = await fetchJobDetail(jobId);
      const isTaken = job?.assignedIds.some((assigned) => assigned !== id);
      if (isTaken && !(await agreesToReplace(job?.assignedNames ?? []))) return null;
      return change.mutateAsync([id]);
    },
  });
}

async function agreesToReplace(names: string[]): Promise<boolean> {
  const people = names.join(', ') || translateNow('chat.unknownMember');
  const answer = await ask(translateNow('mobile.jobEdit.assigned'), people, [
    { value: 'keep', label: translateNow('common.cancel'), kind: 'cancel' },
    { value: 'change', label: translateNow('mobile.assignees.change') },
  ]);
  return answer === 'change';
}
