/** Goes in front of a file so that spreadsheets read it as UTF-8. */
export const UTF8_BOM = '\uFEFF';

export type CsvValue = string | number | boolean | null | undefined;

export interface ParsedCsv {
  headers: string[];
  rows: string[][];
}

export function csvCell(value: CsvValue): string {
  const text = String(value ?? '');
  return /[",\n\r]/.test(text) ? `"${text.replaceAll('"', '""')}"` : text;
}

export function toCsv(header: readonly CsvValue[], rows: readonly (readonly CsvValue[])[]): string {
  return [header, ...rows].map((row) => row.map(csvCell).join(',')).join('\n');
}

/** A quoted stretch, a plain one, or the end of a field or row. */
const CSV_PIECES = /"([^"]*(?:""[^"]*)*)"?|[^",\n]+|[,\n]/g;

/** The first row that is not blank holds the headers; blank rows are dropped. */
export function parseCsv(text: string): ParsedCsv {
  const rows: string[][] = [];
  let row: string[] = [];
  let field = '';
  for (const [piece, quoted] of text.replace(/^\uFEFF/, '').matchAll(CSV_PIECES)) {
    if (quoted !== undefined) {
      field += quoted.replaceAll('""', '"');
    } else if (piece === ',' || piece === '\n') {
      row.push(field);
      field = '';
      if (piece === ',') continue;
      rows.push(row);
      row = [];
    } else {
      field += piece.replaceAll('\r', '');
    }
  }
  rows.push([...row, field]);
  const [headers = [], ...data] = rows.filter((cells) => cells.some((cell) => cell.trim() !== ''));
  return { headers: headers.map((header) => header.trim()), rows: data };
}
