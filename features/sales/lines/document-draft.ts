import type { PlaceName } from '@/data/sending/places';
import { useDraft } from '@/data/sending/use-draft';
import type { CustomerChoice } from '../customer-picker';
import {
  appendBlankLine,
  appendLines,
  type EditableLineItem,
  type EditableLines,
  EMPTY_LINE_ITEM,
} from './line-items';
import type { TaxTreatment } from './tax-treatment';

/** What the member has put into a new estimate or invoice. */
interface Entries {
  /** Null while it is the one that the form begins with. */
  customer: CustomerChoice | null;
  /** None while nobody has touched those that the form begins with. */
  lines: EditableLineItem[];
  /** Those of the `items` that are among the lines, or were. */
  taken: string[];
  /** As typed; null while it is the one that the form begins with. */
  discount: string | null;
  /** As typed, in percent. */
  deposit: string;
  treatment: TaxTreatment;
}

const BLANK: Entries = {
  customer: null,
  lines: [],
  taken: [],
  discount: null,
  deposit: '',
  treatment: 'standard',
};
const ONE_LINE = [EMPTY_LINE_ITEM];

interface Beginning {
  customer?: CustomerChoice | null;
  lines?: EditableLineItem[];
  discount?: string;
  /** What else is to be charged; it can grow while the document is written, and each becomes a line once. */
  items?: readonly { id: string; line: EditableLineItem }[];
}

/** A new document, kept on the phone until it is sent. What the member leaves alone stays as the form began. */
export function useDocumentDraft(place: PlaceName | undefined, beginning: Beginning = {}) {
  const { customer = null, lines = ONE_LINE, discount = '', items = [] } = beginning;
  const { value, change, ...draft } = useDraft({ place, initial: BLANK });
  const linesOf = (now: Entries): EditableLines => {
    const own = now.lines.length > 0 ? now.lines : lines;
    const added = items.filter(({ id }) => !now.taken.includes(id));
    return added.length > 0
      ? appendBlankLine(
          appendLines(
            own,
            added.map(({ line }) => line),
          ),
        )
      : own;
  };
  return {
    ...draft,
    /** Whether there is something to lose. */
    isBegun: value !== BLANK,
    fields: {
      ...value,
      customer: value.customer ?? customer,
      lines: linesOf(value),
      discount: value.discount ?? discount,
    },
    edit: (fields: Partial<Entries>) => change((now) => ({ ...now, ...fields })),
    editLines: (edited: (items: EditableLines) => EditableLineItem[]) =>
      change((now) => {
        const next = edited(linesOf(now));
        if (JSON.stringify(next) === JSON.stringify(linesOf(BLANK))) return { ...now, lines: [], taken: [] };
        return { ...now, lines: next, taken: [...new Set([...now.taken, ...items.map(({ id }) => id)])] };
      }),
  };
}

export type DocumentDraft = ReturnType<typeof useDocumentDraft>;
