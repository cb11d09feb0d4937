import type { Database as Types } from '@/data/database.types';
import type { Sql } from './database';

type Tables = Types['public']['Tables'];
export type NewRow<Table extends keyof Tables> = Tables[Table]['Insert'];
export type Row<Table extends keyof Tables> = Tables[Table]['Row'];

/** Stores the rows in one statement and gives them back as stored. A column that only some rows name is null in the others. */
export async function insertRows<Table extends keyof Tables>(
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

export async function insertRow<Table extends keyof Tables>(
  sql: Sql,
  table: Table,
  row: NewRow<Table>,
): Promise<Row<Table>> {
  const [stored] = await insertRows(sql, table, [row]);
  if (!stored) throw new Error(`No row came back from ${table}`);
  return stored;
}
