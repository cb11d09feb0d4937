import { useMutation } from '@tanstack/react-query';
import { keyedError } from '@/data/keyed-error';
import { performOrQueue, type Write } from '@/data/outbox';
import { useSession } from '@/data/session';

type AnswerKind = 'checklist-item' | 'safety-field';

interface AnswerWrite<Input, Kind extends AnswerKind> {
  jobId: string;
  /** What is written for the business, and what the waiting screen calls it. */
  describe: (input: Input, businessId: string) => Omit<Write<Kind>, 'jobId' | 'id'>;
}

/**
 * Writes one answer, now or once there is a signal. The lists show it by themselves as long as the service may
 * not have it, and no longer once it was refused.
 */
export function useAnswerWrite<Input extends { id?: string }, Kind extends AnswerKind>({
  jobId,
  describe,
}: AnswerWrite<Input, Kind>) {
  const businessId = useSession().membership?.businessId;
  return useMutation({
    async mutationFn(input: Input) {
      if (!businessId) throw keyedError('mobile.notReady.yet', 'Not ready yet');
      return performOrQueue({ ...describe(input, businessId), jobId, id: input.id });
    },
  });
}
