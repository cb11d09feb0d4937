/*
 * Reads and writes the customer's and the technician's signature on a job. A new one goes out
 * through the outbox, which may keep it for later; reading lays those unsent or refused signatures
 * over the stored job, so that a signature shows before the service has it.
 */
import { useMutation, useQuery } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import {
  type OperationPayloads,
  type OutboxItem,
  performOrQueue,
  useRefused,
  useUnsentWrites,
} from '@/data/outbox';

export type SignOffRole = OperationPayloads['job-signature']['role'];

interface Signature {
  name: string | null;
  /** What an image view shows: a PNG in a data address. */
  data: string | null;
  /** ISO 8601. */
  signedAt: string | null;
  /** Why the phone alone has it. */
  refusal?: Pick<OutboxItem, 'id' | 'error'>;
}

/** Who has signed the job off. */
export type JobSignOff = Record<SignOffRole, Signature>;

/**
 * The job's id is part of the key, so that one job's signatures can't show up on another.
 */
const jobSignaturesKey = (jobId: string) => ['job-signatures', jobId] as const;

/** The stored sign-off, and over it what the member has collected and the service doesn't have yet. */
export function useJobSignatures(jobId: string) {
  const unsent = useUnsentWrites('job-signature', jobId);
  const refused = useRefused('job-signature', jobId);
  const read = useQuery({
    queryKey: jobSignaturesKey(jobId),
    queryFn: () => fetchSignOff(jobId),
    enabled: jobId !== '',
  });
  // Unsent comes first, then refused, then stored, and within a list the last entry for the role
  // wins. Undefined means that nothing is known yet; a signature whose fields are null means that
  // the read found none.
  const signatureOf = (role: SignOffRole): Signature | undefined => {
    const latest = unsent.findLast((signature) => signature.role === role);
    if (latest) return toSignature(latest);
    const refusal = refused.findLast(({ payload }) => payload.role === role);
    // The refusal travels with the signature, so that its id can be used to retry or discard it.
    return refusal ? { ...toSignature(refusal.payload), refusal } : read.data?.[role];
  };
  return { read, signatureOf };
}

const toSignature = ({ name, signatureData, signedAt }: OperationPayloads['job-signature']): Signature => ({
  name,
  data: signatureData,
  signedAt: signedAt ?? null,
});

/**
 * A job that isn't found gives two signatures full of nulls, the same as an unsigned one.
 */
async function fetchSignOff(jobId: string): Promise<JobSignOff> {
  const job = await supabase
    .from('jobs')
    .select(
      `customer_signature_name, customer_signature_data, customer_signed_at,
      technician_signature_name, technician_signature_data, technician_signed_at`,
    )
    .eq('id', jobId)
    .maybeSingle()
    .then(dataOf);
  return {
    customer: {
      name: job?.customer_signature_name ?? null,
      data: job?.customer_signature_data ?? null,
      signedAt: job?.customer_signed_at ?? null,
    },
    technician: {
      name: job?.technician_signature_name ?? null,
      data: job?.technician_signature_data ?? null,
      signedAt: job?.technician_signed_at ?? null,
    },
  };
}

interface NewSignature {
  role: SignOffRole;
  name: string;
  signatureData: string;
}

/** Nobody who signs on somebody else's phone should have to watch it any longer. */
const SIGNER_WAITS = 3000;

export const useSignJob = (jobId: string) =>
  useMutation({
    // The time is taken when the signature is handed over, so one that waits in the queue keeps
    // it.
    mutationFn: (signature: NewSignature) =>
      performOrQueue({
        kind: 'job-signature',
        jobId,
        longest: SIGNER_WAITS,
        payload: { jobId, ...signature, signedAt: new Date().toISOString() },
        ...(signature.role === 'technician'
          ? { labelKey: 'mobile.queueLabel.yourSignOff' }
          : { labelKey: 'mobile.requests.signedBy', labelValues: { name: signature.name } }),
      }),
  });
