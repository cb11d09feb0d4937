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

/** A column that the row leaves out takes its default. */
export function insertStatement(
  schema: Schema,
  table: string,
  row: Row,
  read: Read,
  wanted: Wanted,
): Statement {
  const draft = newDraft(schema);
  const target = tableSource(draft, table);
  const columns = Object.keys(row);
  checkColumns(target, columns);
  let content = 'default values';
  if (columns.length > 0) {
    const record = bind(draft, JSON.stringify(row), 'json');
    const values = columns.map((column) => fieldOf(target, record, column));
    content = `(${columns.map(quote).join(', ')}) values (${values.join(', ')})`;
  }
  const insert = `insert into ${quote(table)} as ${target.alias} ${content}`;
  return writeStatement(draft, target, insert, read, wanted);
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
