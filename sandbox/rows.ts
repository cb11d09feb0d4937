import type { Database as Types } from '@/data/database.types';
import type { Sql } from './database';

type Tables = Types['public']['Tables'];
export type TableName = keyof Tables;
export type NewRow<Table extends TableName> = Tables[Table]['Insert'];
export type Row<Table extends TableName> = Tables[Table]['Row'];

/** Stores the rows in one statement and gives them back as stored. A column that only some rows name is null in the others. */
export async function insertRows<Table extends TableName>(
  sql: Sql,
  table: Table,
  rows: readonly NewRow<Table>[],
): Promise<Row<Table>[]> {
  const columns = [...new Set(rows.flatMap(Object.keys))].map((name) => `"${name}"`);
  if (columns.length === 0) return [];
  return sql.query<Row<Table>>(
    `insert into ${table} (${columns}) select ${columns} from jsonb_populate_recordset(null::${table}, $1)
     returning *`,
    [JSON.stringify(rows)],
  );
}

export async function insertRow<Table extends TableName>(
  sql: Sql,
  table: Table,
  row: NewRow<Table>,
): Promise<Row<Table>> {
  const [stored] = await insertRows(sql, table, [row]);
  if (!stored) throw new Error(`No row came back from ${table}`);
  return stored;
}

/** Writes these columns of the row and no others; one without a value is cleared. */
export async function updateRow<Table extends TableName>(
  sql: Sql,
  table: Table,
  id: string,
  changes: Partial<NewRow<Table>>,
): Promise<void> {
  const columns = Object.keys(changes).map((name) => `"${name}"`);
  await sql.query(
    `update ${table} set (${columns}) = (select ${columns} from jsonb_populate_record(null::${table}, $2))
     where id = $1`,
    [id, JSON.stringify(changes)],
  );
}
