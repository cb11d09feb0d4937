import { useQuery } from '@tanstack/react-query';
import { useSession } from '@/data/session';
import { type Booking, jobUsageQuery, type UsageKind } from './job-usage';

/** Something used on a job, as a line of its invoice. */
export interface JobBillableLine {
  kind: UsageKind;
  /** The row's, in the table of its kind. */
  id: string;
  description: string;
  quantity: number;
  /** In major units. */
  unitPrice: number;
}

/** All that was used on the job: materials, products, services, then one-off items. */
export function useJobBillableUsage(jobId: string) {
  const { language } = useSession();
  return useQuery({ ...jobUsageQuery(jobId, language), select: toBillableLines });
}

const toBillableLines = (bookings: Booking[]): JobBillableLine[] =>
  bookings.map(({ kind, id, billedAs, quantity, price }) => ({
    kind,
    id,
    description: billedAs,
    quantity,
    unitPrice: price,
  }));
