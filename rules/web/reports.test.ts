/*
 * Checks how a raw report definition is reduced to what its source offers, which columns are then
 * read, and how rows are grouped. The cases run against the real list of sources, so renaming a
 * column or changing its type there can fail them.
 */
import { expect, test } from 'vitest';
import { groupReportRows, reportSelectColumns, sanitiseReportDefinition } from './reports';

test.each([
  ['jobs', { columns: ['title', 'secret', 'number', 'title'] }, { columns: ['title', 'number'] }],
  ['customers', { columns: ['secret'] }, { columns: ['full_name', 'email', 'phone', 'created_at'] }],
  [
    'jobs',
    {
      filters: [
        { column: 'title', value: 'a' },
        { column: 'source', value: 5 },
        { column: 'source', value: '' },
        null,
      ],
    },
    { filters: [{ column: 'source', value: '' }] },
  ],
  [
    'jobs',
    { groupBy: 'title', sort: { column: 'title', direction: 'ASC' } },
    { groupBy: null, sort: { column: 'title', direction: 'desc' } },
  ],
  [
    'jobs',
    { groupBy: 'source', sort: { column: 'title', direction: 'asc' } },
    { groupBy: 'source', sort: null },
  ],
  ['jobs', { sumColumn: 'title' }, { sumColumn: null }],
  ['invoices', { sumColumn: 'tax_rate' }, { sumColumn: 'tax_rate' }],
  ['jobs', { dateFrom: '2024-1-5', dateTo: '2024-02-30' }, { dateFrom: null, dateTo: '2024-02-30' }],
  ['jobs', { limit: '250' }, { limit: 250 }],
  ['jobs', { limit: 1000 }, { limit: 500 }],
  ['jobs', { limit: 12.9 }, { limit: 12 }],
  ['jobs', { limit: 0.5 }, { limit: 100 }],
  ['jobs', { limit: 'all' }, { limit: 100 }],
  ['jobs', {}, { filters: [], groupBy: null, sumColumn: null, sort: null, limit: 100 }],
])('a report on %s with %j keeps %j', (source, raw, kept) => {
  // toMatchObject compares just the fields named in the case, but an array among them must match
  // in full, which is how dropped and repeated columns show.
  expect(sanitiseReportDefinition({ source, ...raw })).toMatchObject(kept);
});

test('an unknown source gives no report, and columns that are no list are refused', () => {
  // The source is looked up first, so the bad columns are never reached and nothing is thrown.
  expect(sanitiseReportDefinition({ source: 'Jobs', columns: 'title' })).toBeNull();
  expect(() => sanitiseReportDefinition({ source: 'jobs', columns: 'title' })).toThrow(TypeError);
});

test('a grouped report reads only what it groups and sums', () => {
  const raw = { source: 'invoices', columns: ['due_at'], sumColumn: 'amount_paid' };
  const read = (more: object) => {
    const definition = sanitiseReportDefinition({ ...raw, ...more });
    return definition && reportSelectColumns(definition);
  };
  // Without a group the sum column is not added to the selection.
  expect(read({})).toEqual(['due_at']);
  // Grouping replaces the chosen columns, so due_at is gone.
  expect(read({ groupBy: 'status' })).toEqual(['status', 'amount_paid']);
});

test('rows are counted and summed by their value', () => {
  const rows = [
    { status: 'paid', amount: 0.1 },
    { status: null, amount: null },
    { status: 'paid', amount: '0.2' },
  ];
  // The text '0.2' is turned into a number, and rounding makes 0.30000000000000004 into 0.3. A
  // null value is grouped under the dash and a null amount adds 0.
  expect(groupReportRows(rows, 'status', 'amount')).toEqual([
    { value: 'paid', count: 2, sum: 0.3 },
    { value: '—', count: 1, sum: 0 },
  ]);
  // With no sum column the sum is null, not 0. The false group is met first, yet the larger one
  // leads.
  expect(groupReportRows([{ active: false }, { active: true }, { active: true }], 'active')).toEqual([
    { value: 'true', count: 2, sum: null },
    { value: 'false', count: 1, sum: null },
  ]);
});
