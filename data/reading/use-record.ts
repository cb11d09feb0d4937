import { type QueryKey, useQuery } from '@tanstack/react-query';
import { isRowId } from '../operation-ids';
import { useSession } from '../session';

/** A kind of record that businesses have, and how one of them is read. */
export interface RecordKind<Data> {
  /** Begins the query's key; the record's id ends it. */
  key: QueryKey;
  /** Null when the business has none with this id, or no longer. */
  read: (businessId: string, id: string) => Promise<Data | null>;
}

export function useRecord<Data>({ key, read }: RecordKind<Data>, id: string) {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: [...key, id],
    // A damaged link names nothing, and the table would answer with a riddle.
    queryFn: () => (isRowId(id) ? read(businessId ?? '', id) : null),
    enabled: Boolean(businessId),
  });
}
