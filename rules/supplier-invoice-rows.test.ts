/*
 * Checks how spreadsheet cells are read as amounts and how rows are gathered into bills.
 */
import { expect, test } from 'vitest';
import { parseSupplierInvoiceRows, type SupplierInvoiceRow } from './supplier-invoice-rows';

const row = (line: number, more: Partial<SupplierInvoiceRow> = {}): SupplierInvoiceRow => ({
  line,
  number: 'INV-7',
  description: 'Valve',
  issuedOn: '2024-05-01',
  quantity: '1',
  unitCost: '1',
  ...more,
});

// "1,234" could mean two things and is refused, while "0,035" cannot be thousands because of its
// leading zero. "1,234,567" fails since only one comma can become the decimal point.
test.each([
  ['1,5', 1.5],
  ['€ 1.50', 1.5],
  ['1,234.50', 1234.5],
  ['1.234,50', 1234.5],
  ['1.234.567,8', 1234567.8],
  ['-3', -3],
  ['1,234', null],
  ['0,035', 0.035],
  ['1,234,567', null],
  ['1.234.567', null],
  ['1,234.567,8', null],
  ['one', null],
  ['', null],
])('a cell of %j reads %s', (unitCost, amount) => {
  const { invoices, problems } = parseSupplierInvoiceRows([row(2, { unitCost })]);
  // A refused row starts no bill, hence the null.
  expect(invoices[0]?.lines[0]?.unitCost ?? null).toBe(amount);
  expect(problems).toEqual(amount === null ? [{ line: 2, key: 'supplierInvoices.problem.badNumbers' }] : []);
});

test('rows of one number make one bill, without those that cannot be read', () => {
  // The first readable row sets the dates, so the due date of row 5 comes too late. Tax stays open
  // until a row has a readable one: row 2 is blank, row 5 gives 20, and the 30 of row 6 is
  // ignored.
  const { invoices, problems } = parseSupplierInvoiceRows([
    row(2, { dueOn: 'soon', tax: '' }),
    row(3, { number: ' ' }),
    row(4, { issuedOn: '01/02/2024' }),
    row(5, { number: ' INV-7 ', description: ' ', dueOn: '2024-06-01', tax: '20', total: '22' }),
    row(6, { tax: '30' }),
  ]);
  expect(problems).toEqual([
    { line: 3, key: 'supplierInvoices.problem.noNumber' },
    { line: 4, key: 'supplierInvoices.problem.badDate' },
  ]);
  expect(invoices).toHaveLength(1);
  expect(invoices[0]).toMatchObject({ dueOn: null, statedTax: 20, statedTotal: 22, fileLines: [2, 5, 6] });
  expect(invoices[0]?.lines[1]?.description).toBe('(no description)');
});
