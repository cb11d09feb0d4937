/*
 * Takes imports from headers and rows to a preview and its duplicates, using the real targets. The
 * preview helper lets the headers choose the columns, so most cases here cover the mapping and the
 * reading of cells together. A changed alias or field order in the targets can therefore break
 * them.
 */
import { expect, test } from 'vitest';
import { findImportTarget, suggestColumnMapping } from './import-columns';
import { buildImportPreview, findDuplicateLines } from './import-preview';
import { IMPORT_TARGETS, type ImportTarget } from './import-targets';

/**
 * Throws on an unknown key, so a misspelt one fails by name and not as an undefined target further
 * on.
 */
function target(key: string): ImportTarget {
  const found = findImportTarget(key);
  if (!found) throw new Error(`no import of ${key}`);
  return found;
}

function preview(key: string, headers: string[], ...rows: string[][]) {
  return buildImportPreview(rows, suggestColumnMapping(headers, target(key)), target(key));
}

// "***" normalises to nothing and is left unclaimed. "Mobile Phone" equals no alias and is found
// in the second pass, because it contains "phone".
test.each([
  [
    'customers',
    ['Customer Name', 'E-mail', 'Phone #', 'Notes', '***'],
    { fullName: 0, email: 1, phone: 2, notes: 3 },
  ],
  ['customers', ['Mobile Phone'], { phone: 0 }],
  [
    'properties',
    ['Client', 'Street', 'Town', 'Zip'],
    { customer: 0, addressLine1: 1, city: 2, postalCode: 3 },
  ],
  ['products', ['Description'], { name: 0 }],
  ['materials', ['Unit Price'], { unitCost: 0 }],
])('the columns of %s under %j are found', (key, headers, found) => {
  // Fields without a column are null in the mapping; dropping them keeps the table to what was
  // found.
  const chosen = Object.entries(suggestColumnMapping(headers, target(key))).filter(([, at]) => at !== null);
  expect(Object.fromEntries(chosen)).toEqual(found);
});

test.each([
  ['£1,234.50', 1234.5],
  ['1.234,50 €', 1234.5],
  ['1.234.567,8', 1_234_567.8],
  ['1,5', 1.5],
  ['12,50', 12.5],
  ['0,035', 0.035],
  ['1,234', 1234],
  ['1,234,567', 1_234_567],
  ['(12.50)', 12.5],
  ['.5', 0.5],
  ['-3', -3],
  ['1.2.3', null],
  ['12-34', null],
  ['n/a', null],
])('a price of %s is %f', (cell, price) => {
  const [row] = preview('products', ['name', 'price'], ['Tap', cell]).rows;
  expect(row?.values.unitPrice).toBe(price);
  expect(row?.error).toBe(price === null ? 'Sale price is not a number' : null);
});

test('a row tells its first problem', () => {
  const headers = ['name', 'email', 'tags'];
  // The first row has a bad email too, but Name stands before Email among the fields, so only the
  // name is reported.
  const customers = preview(
    'customers',
    headers,
    ['', 'ada@', ''],
    ['Ada', 'ada@'],
    ['Ben', '', 'vip; north | ,'],
  );
  expect(customers.rows.map(({ line, error }) => [line, error])).toEqual([
    [2, 'Name is required'],
    [3, 'Email is not a valid email address'],
    [4, null],
  ]);
  expect(customers).toMatchObject({ validCount: 1, errorCount: 2 });
  expect(customers.rows.map(({ values }) => values.tags)).toEqual([[], [], ['vip', 'north']]);
  expect(preview('properties', ['street'], ['1 High Street']).rows[0]?.error).toBe('Customer is required');
  // The link value is trimmed like any other cell.
  const [linked] = preview('jobs', ['client', 'title'], [' ada@larkmoor.example ', 'Leak']).rows;
  expect(linked).toMatchObject({ linkValue: 'ada@larkmoor.example', error: null });
});

test('a record is repeated by its later lines, unless their kind may repeat', () => {
  const emails = ['a@x.ie', '', 'b@x.ie', 'A@x.ie ', 'a@X.ie'];
  const rows = [['', 'b@x.ie'], ...emails.map((email) => ['Ada', email])];
  expect(
    findDuplicateLines(preview('customers', ['name', 'email'], ...rows).rows, target('customers')),
  ).toEqual([6, 7]);
  const jobs = preview('jobs', ['client', 'title'], ['Ada', 'Leak'], ['Ada', 'Leak']).rows;
  expect(findDuplicateLines(jobs, target('jobs'))).toEqual([]);
});

test('every kind of record can be told from others by one of its fields', () => {
  // A matchField that names no field would find no duplicates and give no error.
  const lost = IMPORT_TARGETS.filter(
    ({ fields, matchField }) => !fields.some(({ key }) => key === matchField),
  );
  expect(lost).toEqual([]);
});
