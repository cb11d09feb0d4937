import { useBusinessTimezone } from '@/data/business-settings';
import { zonedDateOf } from '@/rules';
import { formatDate } from '@/ui';

/**
 * When a document was made and when it ends, on the clocks of the business: it falls due in the last moment of a
 * day, which is the next day on a phone further east. The end tells its year only where that is another.
 */
export function documentDays(madeAt: string, endsAt: string | null, zone: string) {
  const made = zonedDateOf(madeAt, zone);
  const end = endsAt && zonedDateOf(endsAt, zone);
  const isSameYear = end?.slice(0, 4) === made.slice(0, 4);
  return {
    made: formatDate(made, { year: 'always' }),
    end: end && formatDate(end, { year: isSameYear ? 'never' : 'always' }),
  };
}

export const useDocumentDays = (madeAt: string, endsAt: string | null) =>
  documentDays(madeAt, endsAt, useBusinessTimezone());
