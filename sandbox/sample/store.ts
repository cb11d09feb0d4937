import type { Sql } from '../database';
import { insertRows, type NewRow, type TableName } from '../rows';

/** What an area of the sample adds, in an order in which every link finds its target. */
export type Rows = { [Table in TableName]?: NewRow<Table>[] };

/** The accounts' ids by e-mail address. */
export type UserIds = Partial<Record<string, string>>;

export async function store(sql: Sql, rows: Rows): Promise<void> {
  for (const table of Object.keys(rows) as TableName[]) {
    await insertRows(sql, table, rows[table] ?? []);
  }
}
