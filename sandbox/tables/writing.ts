import {
  bind,
  type Draft,
  filters,
  newDraft,
  quote,
  type Source,
  type Statement,
  selection,
  tableSource,
  type Wanted,
  where,
} from './reading';
import { Refusal } from './refusal';
import type { Read } from './request';
import type { Schema } from './schema';

export type Row = Record<string, unknown>;

/** Answers with the rows that a write touched, as they are after it. */
function writeStatement(
  draft: Draft,
  written: Source,
  change: string,
  read: Read,
  wanted: Wanted,
): Statement {
  const changed: Source = { ...written, alias: 'changed', used: new Set() };
  const shown = { ...read, conditions: [], embeds: read.embeds.map((embed) => ({ ...embed, inner: false })) };
  const answer = selection(draft, changed, 'changed', shown, wanted);
  const returning = [...changed.used].map((name) => `${written.alias}.${quote(name)}`).join(', ') || '1';
  return { text: `with changed as (${change} returning ${returning}) ${answer}`, values: draft.values };
}

function checkColumns({ name, columns }: Source, given: string[]) {
  const unknown = given.find((column) => !columns.has(column));
  if (unknown) throw new Refusal(400, 'PGRST204', `"${name}" has no column "${unknown}"`);
}

const fieldOf = (source: Source, record: string, column: string) =>
  `(json_populate_record(null::${quote(source.name)}, ${record})).${quote(column)}`;

export interface Insertion {
  rows: Row[];
  /** A column that a row leaves out takes its default rather than null. */
  defaults: boolean;
  duplicates: 'refuse' | 'ignore' | 'merge';
  /** The columns that make a duplicate, when not the primary key. */
  conflict: string[] | null;
}

export function insertStatement(
  schema: Schema,
  table: string,
  insertion: Insertion,
  read: Read,
  wanted: Wanted,
) {
  const draft = newDraft(schema);
  const target = tableSource(draft, table);
  const columns = [...new Set(insertion.rows.flatMap((row) => Object.keys(row)))];
  checkColumns(target, columns);
  const values = insertion.rows.map((row) => {
    // A value that the statement doesn't use is refused, so a row of defaults alone binds none.
    let record = '';
    const fields = columns.map((column) => {
      if (insertion.defaults && !(column in row)) return 'default';
      record ||= bind(draft, JSON.stringify(row), 'json');
      return fieldOf(target, record, column);
    });
    return `(${fields.join(', ')})`;
  });
  const filled = `(${columns.map(quote).join(', ')}) values ${values.join(', ')}`;
  const bare = values.length > 0 ? 'default values' : 'select where false';
  const content = columns.length > 0 ? filled : bare;
  const conflict = conflictSql(schema, target, insertion, columns);
  const insert = `insert into ${quote(table)} as ${target.alias} ${content}${conflict}`;
  return writeStatement(draft, target, insert, read, wanted);
}

function conflictSql(
  schema: Schema,
  target: Source,
  { duplicates, conflict }: Insertion,
  columns: string[],
): string {
  if (duplicates === 'refuse') return '';
  const key = conflict ?? schema.tables.get(target.name)?.primaryKey ?? [];
  checkColumns(target, key);
  const action =
    duplicates === 'ignore'
      ? 'nothing'
      : `update set ${columns.map((column) => `${quote(column)} = excluded.${quote(column)}`).join(', ')}`;
  return ` on conflict (${key.map(quote).join(', ')}) do ${action}`;
}

function targetFilters(draft: Draft, target: Source, read: Read): string {
  const conditions = filters(draft, target, read);
  // The backend guards its tables against a forgotten filter in the same way.
  if (conditions.length === 0) throw new Refusal(400, '21000', 'An update or delete needs a filter');
  return where(conditions);
}

export function updateStatement(
  schema: Schema,
  table: string,
  row: Row,
  read: Read,
  wanted: Wanted,
): Statement {
  const draft = newDraft(schema);
  const target = tableSource(draft, table);
  checkColumns(target, Object.keys(row));
  const record = bind(draft, JSON.stringify(row), 'json');
  const changes = Object.keys(row).map((column) => `${quote(column)} = ${fieldOf(target, record, column)}`);
  const matching = targetFilters(draft, target, read);
  const update = `update ${quote(table)} ${target.alias} set ${changes.join(', ')}${matching}`;
  return writeStatement(draft, target, update, read, wanted);
}

export function deleteStatement(schema: Schema, table: string, read: Read, wanted: Wanted): Statement {
  const draft = newDraft(schema);
  const target = tableSource(draft, table);
  const remove = `delete from ${quote(table)} ${target.alias}${targetFilters(draft, target, read)}`;
  return writeStatement(draft, target, remove, read, wanted);
}
