import type { MessageKey } from '@/i18n';
import type { PurchaseOrderLine } from './supplier-invoice-match';

/** One row of a supplier's spreadsheet: a bill line, with the bill's number and dates repeated on it. */
export interface SupplierInvoiceRow {
  /** The row's number in the file. */
  line: number;
  number: string;
  description: string;
  issuedOn?: string;
  dueOn?: string;
  quantity?: string;
  unitCost?: string;
  tax?: string;
  total?: string;
}

export interface ParsedSupplierInvoice {
  number: string;
  issuedOn: string;
  dueOn: string | null;
  lines: PurchaseOrderLine[];
  statedTax: number | null;
  statedTotal: number | null;
  fileLines: number[];
}

export interface SupplierInvoiceRowProblem {
  line: number;
  key: MessageKey;
}

/** "1,234" is a thousand and more to one supplier and a little over one to another. */
const MAYBE_THOUSANDS = /^-?[1-9]\d{0,2},\d{3}$/;

/**
 * Reads amounts as people write them: of "," and ".", the mark that stands last is the decimal point. Null when
 * nobody can be sure.
 */
function readNumber(cell = ''): number | null {
  const text = cell.replace(/[^\d.,-]/g, '');
  if (MAYBE_THOUSANDS.test(text)) return null;
  const [grouping, point] = text.lastIndexOf(',') > text.lastIndexOf('.') ? ['.', ','] : [',', '.'];
  const plain = text.replaceAll(grouping, '').replace(point, '.');
  return /^-?(\d+(\.\d*)?|\.\d+)$/.test(plain) ? Number(plain) : null;
}

function readDate(cell = ''): string | null {
  return /^\d{4}-\d{2}-\d{2}$/.exec(cell.trim())?.[0] ?? null;
}

/** Gathers a spreadsheet's rows into bills; a row that cannot be read is reported and left out. */
export function parseSupplierInvoiceRows(rows: readonly SupplierInvoiceRow[]) {
  const invoices = new Map<string, ParsedSupplierInvoice>();
  const problems: SupplierInvoiceRowProblem[] = [];
  for (const row of rows) {
    const { line } = row;
    const number = row.number.trim();
    const issuedOn = readDate(row.issuedOn);
    const quantity = readNumber(row.quantity);
    const unitCost = readNumber(row.unitCost);
    if (number === '') {
      problems.push({ line, key: 'supplierInvoices.problem.noNumber' });
    } else if (issuedOn === null) {
      problems.push({ line, key: 'supplierInvoices.problem.badDate' });
    } else if (quantity === null || unitCost === null) {
      problems.push({ line, key: 'supplierInvoices.problem.badNumbers' });
    } else {
      const invoice = invoices.get(number) ?? startInvoice(number, issuedOn, readDate(row.dueOn));
      invoices.set(number, invoice);
      const description = row.description.trim() || '(no description)';
      invoice.lines.push({ materialId: null, description, quantity, unitCost });
      invoice.fileLines.push(line);
      invoice.statedTax ??= readNumber(row.tax);
      invoice.statedTotal ??= readNumber(row.total);
    }
  }
  return { invoices: [...invoices.values()], problems };
}

function startInvoice(number: string, issuedOn: string, dueOn: string | null): ParsedSupplierInvoice {
  return { number, issuedOn, dueOn, lines: [], statedTax: null, statedTotal: null, fileLines: [] };
}
