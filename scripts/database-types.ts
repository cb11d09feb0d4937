/**
 * Writes data/database.types.ts from the sandbox's schema, so that the compiler checks every table read
 * and write of the app. Run it after each change of the schema:
 * `node --import tsx scripts/database-types.ts`
 */
import { writeFile } from 'node:fs/promises';
import { resolve } from 'node:path';
import { openDatabase } from '../sandbox/database';
import { type Column, readSchema, type Schema } from '../sandbox/tables/schema';

const SCALARS: Record<string, string> = {
  boolean: 'boolean',
  integer: 'number',
  bigint: 'number',
  numeric: 'number',
  jsonb: 'Json',
};

/** PostgreSQL does not know which results of a function can be null. These never are. */
const ALWAYS_RETURNED = ['id', 'business_id', 'full_name', 'is_active', 'share_location_enabled'];

function typeOf(type: string): string {
  return type.endsWith('[]') ? `${typeOf(type.slice(0, -2))}[]` : (SCALARS[type] ?? 'string');
}

function columnType({ type, values, nullable }: Column): string {
  const plain = values?.length ? values.map((value) => `'${value}'`).join(' | ') : typeOf(type);
  return nullable ? `${plain} | null` : plain;
}

function block(lines: string[]): string {
  return lines.length === 0 ? '{ [_ in never]: never }' : `{\n${lines.join('\n').replace(/^/gm, '  ')}\n}`;
}

export function databaseTypes({ tables, links, procedures }: Schema): string {
  const tableTypes = [...tables.values()].map(({ name, columns }) => {
    const fields = [...columns.values()];
    const relationships = links
      .filter((link) => link.table === name)
      .map((link) =>
        block([
          `foreignKeyName: '${link.constraint}';`,
          `columns: ['${link.column}'];`,
          `isOneToOne: ${link.unique};`,
          `referencedRelation: '${link.target}';`,
          `referencedColumns: ['${link.targetColumn}'];`,
        ]),
      );
    return `${name}: ${block([
      `Row: ${block(fields.map((field) => `${field.name}: ${columnType(field)};`))};`,
      `Insert: ${block(
        fields.map(
          (field) => `${field.name}${field.nullable || field.hasDefault ? '?' : ''}: ${columnType(field)};`,
        ),
      )};`,
      `Update: ${block(fields.map((field) => `${field.name}?: ${columnType(field)};`))};`,
      `Relationships: [${relationships.join(', ')}];`,
    ])};`;
  });

  const functionTypes = [...procedures.values()].map(({ name, args, returns }) => {
    const results = [...returns].map(
      ([column, type]) => `${column}: ${typeOf(type)}${ALWAYS_RETURNED.includes(column) ? '' : ' | null'};`,
    );
    return `${name}: ${block([
      `Args: ${block([...args].map(([arg, type]) => `${arg}: ${typeOf(type)};`))};`,
      `Returns: ${block(results)}[];`,
    ])};`;
  });

  const none = block([]);
  return `// Made by scripts/database-types.ts from sandbox/schema.sql; not to be edited.

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[];

export type Database = ${block([
    `public: ${block([
      `Tables: ${block(tableTypes)};`,
      `Views: ${none};`,
      `Functions: ${block(functionTypes)};`,
      `Enums: ${none};`,
      `CompositeTypes: ${none};`,
    ])};`,
  ])};
`;
}

async function main() {
  const db = await openDatabase();
  await writeFile(
    resolve(import.meta.dirname, '../data/database.types.ts'),
    databaseTypes(await readSchema(db)),
  );
  await db.close();
}

if (process.argv[1] === import.meta.filename) void main();
