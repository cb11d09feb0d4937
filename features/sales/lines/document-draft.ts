import { useDraft } from '@/data/drafts';
import type { CustomerChoice } from '../customer-picker';
import { type EditableLineItem, type EditableLines, EMPTY_LINE_ITEM } from './line-items';
import type { TaxTreatment } from './tax-treatment';

/** What the member has put into a new estimate or invoice. */
export interface DocumentDraft {
  customer: CustomerChoice | null;
  /** None while nobody has touched those that the form begins with. */
  lines: EditableLineItem[];
  /** As typed; null while it is the one that the form begins with. */
  discount: string | null;
  /** As typed, in percent. */
  deposit: string;
  treatment: TaxTreatment;
}

const BLANK: DocumentDraft = {
  customer: null,
  lines: [],
  discount: null,
  deposit: '',
  treatment: 'standard',
};
const ONE_LINE = [EMPTY_LINE_ITEM];

interface Beginning {
  lines?: EditableLineItem[];
  discount?: string;
}

/** A new document, kept on the phone until it is sent. What the member leaves alone stays as the form began. */
export function useDocumentDraft(record: string, { lines = ONE_LINE, discount = '' }: Beginning = {}) {
  const { value, change, ...draft } = useDraft({ record, initial: BLANK });
  const linesOf = (now: DocumentDraft): EditableLines => (now.lines.length > 0 ? now.lines : lines);
  return {
    ...draft,
    /** Whether there is something to lose. */
    isBegun: value !== BLANK,
    fields: { ...value, lines: linesOf(value), discount: value.discount ?? discount },
    edit: (fields: Partial<DocumentDraft>) => change((now) => ({ ...now, ...fields })),
    editLines: (edited: (items: EditableLines) => EditableLineItem[]) =>
      change((now) => {
        const next = edited(linesOf(now));
        return { ...now, lines: JSON.stringify(next) === JSON.stringify(lines) ? [] : next };
      }),
  };
}
