import type { Sql } from '../database';

export interface Column {
  name: string;
  type: string;
  nullable: boolean;
  hasDefault: boolean;
  /** The texts that a check allows, where it lists them. */
  values: string[] | null;
}

/** A column that names a row of another table. */
export interface Link {
  constraint: string;
  table: string;
  column: string;
  target: string;
  targetColumn: string;
  /** No two rows lead to the same target. */
  unique: boolean;
}

interface Table {
  name: string;
  columns: Map<string, Column>;
  primaryKey: string[];
}

export interface Procedure {
  name: string;
  /** The types by name. */
  args: Map<string, string>;
  /** The columns of the rows that it returns. */
  returns: Map<string, string>;
}

export interface Schema {
  tables: Map<string, Table>;
  links: Link[];
  procedures: Map<string, Procedure>;
}

const tablesQuery = `
  select relname as name, array(
    select attname::text from pg_index join pg_attribute on attrelid = indrelid and attnum = any (indkey)
    where indrelid = pg_class.oid and indisprimary
  ) as "primaryKey"
  from pg_class where relnamespace = 'public'::regnamespace and relkind = 'r' order by relname`;

const columnsQuery = `
  select relname as "table", attname as name, format_type(atttypid, null) as type,
    not attnotnull as nullable, atthasdef as "hasDefault",
    (
      select array(
        select found[1] from regexp_matches(pg_get_expr(conbin, conrelid), '''(.*?)''::text', 'g') found
      )
      from pg_constraint
      where conrelid = attrelid and contype = 'c' and conkey = array[attnum] and atttypid = 'text'::regtype
    ) as values
  from pg_attribute join pg_class on pg_class.oid = attrelid
  where relnamespace = 'public'::regnamespace and relkind = 'r' and attnum > 0 and not attisdropped
  order by relname, attname`;

const linksQuery = `
  select conname as constraint, source.relname as "table", near.attname as column,
    target.relname as target, far.attname as "targetColumn",
    exists (
      select from pg_index
      where indrelid = conrelid and indisunique and indpred is null and indkey::int2[] = conkey
    ) as unique
  from pg_constraint
  join pg_class source on source.oid = conrelid
  join pg_class target on target.oid = confrelid
  join pg_attribute near on near.attrelid = conrelid and near.attnum = conkey[1]
  join pg_attribute far on far.attrelid = confrelid and far.attnum = confkey[1]
  where contype = 'f' and source.relnamespace = 'public'::regnamespace
    and target.relnamespace = 'public'::regnamespace
  order by conname`;

const proceduresQuery = `
  select proname as name,
    json_object_agg(argument, format_type(type, null) order by place) filter (where mode = 'i') as args,
    json_object_agg(argument, format_type(type, null) order by place) filter (where mode = 't') as returns
  from pg_proc, unnest(proargnames, proallargtypes, proargmodes)
    with ordinality as part (argument, type, mode, place)
  where pronamespace = 'public'::regnamespace
  group by proname order by proname`;

interface ProcedureRow {
  name: string;
  args: Record<string, string>;
  returns: Record<string, string>;
}

/** What the database says about its own tables: every name in a request is looked up here. */
export async function readSchema(sql: Sql): Promise<Schema> {
  const tables = new Map<string, Table>();
  for (const table of await sql.query<{ name: string; primaryKey: string[] }>(tablesQuery)) {
    tables.set(table.name, { ...table, columns: new Map() });
  }
  for (const { table, ...column } of await sql.query<Column & { table: string }>(columnsQuery)) {
    tables.get(table)?.columns.set(column.name, column);
  }
  const links = await sql.query<Link>(linksQuery);
  const procedures = new Map<string, Procedure>();
  for (const { name, args, returns } of await sql.query<ProcedureRow>(proceduresQuery)) {
    const types = { args: new Map(Object.entries(args)), returns: new Map(Object.entries(returns)) };
    procedures.set(name, { name, ...types });
  }
  return { tables, links, procedures };
}
