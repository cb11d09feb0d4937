import type { ChecklistItem, SafetyFormField } from './questions';

export type ListKind = 'checklist' | 'safety';

/** A question that is being written, with each text as typed. */
export type DraftRow = {
  id: string;
  label: string;
  type: string;
  inputLabel: string;
  /** Separated by commas. */
  optionsText: string;
  required: boolean;
};

/** A list that is being written. */
export interface WrittenList {
  name: string;
  rows: DraftRow[];
}

/** The number only helps to read the ids; the rest keeps them apart. */
export const newRow = (number: number): DraftRow => ({
  id: `f${number}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`,
  label: '',
  type: 'checkbox',
  inputLabel: '',
  optionsText: '',
  required: false,
});

export const optionsOf = ({ optionsText }: DraftRow): string[] =>
  optionsText
    .split(',')
    .map((option) => option.trim())
    .filter((option) => option !== '');

export const isText = ({ type }: DraftRow): boolean => type === 'input' || type === 'textarea';

const isComplete = (row: DraftRow): boolean =>
  row.label.trim() !== '' && (row.type !== 'select' || optionsOf(row).length > 0);

/** The questions that are ready, as the service takes them. */
export function toDefinitions(rows: readonly DraftRow[], kind: ListKind): SafetyFormField[] {
  return rows.filter(isComplete).map((row) => {
    const inputLabel = isText(row) && row.inputLabel.trim();
    return {
      id: row.id,
      label: row.label.trim(),
      type: row.type,
      ...(inputLabel && { inputLabel }),
      ...(row.type === 'select' && { options: optionsOf(row) }),
      ...(kind === 'safety' && row.required && { required: true }),
    };
  });
}

const CHECKLIST_TYPES = new Set(['checkbox', 'input', 'textarea', 'yesno', 'select']);

/** A checklist asks for less than a safety form. */
export const toChecklistItems = (definitions: readonly SafetyFormField[]): ChecklistItem[] =>
  definitions
    .filter(({ type }) => CHECKLIST_TYPES.has(type))
    .map(({ id, label, type, inputLabel, options }) => ({
      id,
      label,
      type,
      ...(inputLabel && { inputLabel }),
      ...(options && { options }),
    }));
