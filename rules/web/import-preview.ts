/*
 * Turns the text cells of a file into typed values and reports at most one error for each row.
 * buildImportPreview sends the rows through previewRow, which finds the cells by the column
 * mapping and has readCell judge them by field type. findDuplicateLines works on the finished
 * rows, since it needs their errors and cleaned values.
 */
import type { ColumnMapping } from './import-columns';
import type { ImportField, ImportTarget } from './import-targets';

export type ImportValue = string | number | string[] | null;

export interface ImportPreviewRow {
  /** The row's number in the file, whose first line holds the headers. */
  line: number;
  values: Partial<Record<string, ImportValue>>;
  /** What names the record that this one belongs to. */
  linkValue: string | null;
  /** The row's first problem. */
  error: string | null;
}

export interface ImportPreview {
  rows: ImportPreviewRow[];
  validCount: number;
  errorCount: number;
}

interface ReadCell {
  value: ImportValue;
  problem?: string;
}

export function buildImportPreview(
  rows: readonly (readonly string[])[],
  mapping: ColumnMapping,
  target: ImportTarget,
): ImportPreview {
  const preview = rows.map((row, index) => previewRow(row, index + 2, mapping, target));
  const errorCount = preview.filter(({ error }) => error !== null).length;
  return { rows: preview, validCount: preview.length - errorCount, errorCount };
}

function previewRow(
  row: readonly string[],
  line: number,
  mapping: ColumnMapping,
  { fields, linkField }: ImportTarget,
): ImportPreviewRow {
  // A field without a column, or a row too short to reach it, reads as an empty cell.
  const textOf = (key: string) => row[mapping[key] ?? -1]?.trim() ?? '';
  const cells = fields.map((field) => ({ field, ...readCell(textOf(field.key), field) }));
  const linkValue = (linkField && textOf(linkField.key)) || null;
  const problems = cells.flatMap(({ field, problem }) => (problem ? [`${field.label} ${problem}`] : []));
  // Added last, so a problem in one of the row's own fields is reported before a missing link.
  if (linkField && !linkValue) problems.push(`${linkField.label} is required`);
  return {
    line,
    values: Object.fromEntries(cells.map(({ field, value }) => [field.key, value])),
    linkValue,
    error: problems[0] ?? null,
  };
}

function readCell(text: string, { type, required }: ImportField): ReadCell {
  if (text === '') {
    // Empty tags are an empty list rather than null, the same shape that filled ones have.
    return { value: type === 'tags' ? [] : null, ...(required && { problem: 'is required' }) };
  }
  switch (type) {
    case 'number': {
      const value = readNumber(text);
      return value === null ? { value, problem: 'is not a number' } : { value };
    }
    case 'email':
      return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(text)
        ? { value: text }
        : { value: null, problem: 'is not a valid email address' };
    case 'tags': {
      const tags = text.split(/[,;|]/).map((tag) => tag.trim());
      return { value: tags.filter((tag) => tag !== '') };
    }
    default:
      return { value: text };
  }
}

function readNumber(cell: string): number | null {
  // Drops currency signs, spaces and letters, so "1.234,50 €" becomes "1.234,50" and then 1234.5.
  const text = cell.replace(/[^\d.,-]/g, '');
  const plain = hasDecimalComma(text)
    ? text.replaceAll('.', '').replaceAll(',', '.')
    : text.replaceAll(',', '');
  // The pattern must come before Number, which would read the empty text left of "n/a" as 0. It
  // also turns down 1.2.3 and 12-34.
  return /^-?(\d+(\.\d*)?|\.\d+)$/.test(plain) ? Number(plain) : null;
}

/** Beside a point, the mark that stands last is the decimal one; alone, 1,5 and 0,035 are fractions and 1,234 is not. */
function hasDecimalComma(text: string): boolean {
  // In 1,234,567 the second comma defeats both patterns, so its commas are taken as separators of
  // thousands.
  return text.includes('.')
    ? text.lastIndexOf(',') > text.lastIndexOf('.')
    : /^(-?0*,\d+|[^,]*,(?!\d{3}$)[^,]*)$/.test(text);
}

/** What tells the row's record from others, as it is compared. */
export function matchValueFor({ values }: ImportPreviewRow, { matchField }: ImportTarget): string | null {
  const value = values[matchField];
  // An empty text becomes null, so blank values never count as equal.
  return (typeof value === 'string' && value.trim().toLowerCase()) || null;
}

/** The lines that repeat a record of an earlier line. */
export function findDuplicateLines(rows: readonly ImportPreviewRow[], target: ImportTarget): number[] {
  if (target.allowRepeats) return [];
  const seen = new Set<string>();
  const repeated = rows.filter((row) => {
    // A row with an error is not remembered, so a later valid row with the same value is no
    // repeat.
    const value = row.error === null ? matchValueFor(row, target) : null;
    if (value === null) return false;
    // Asked before the value is added, or every row would repeat itself.
    const isRepeat = seen.has(value);
    seen.add(value);
    return isRepeat;
  });
  return repeated.map(({ line }) => line);
}
