import { readFile } from 'node:fs/promises';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { databaseTypes } from '../scripts/database-types';
import { type Change, type Database, openDatabase } from './database';
import { readSchema } from './tables/schema';

const BUSINESS = '00000000-0000-4000-8000-000000000001';

let db: Database;
beforeAll(async () => {
  db = await openDatabase();
  await db.query('insert into businesses (id) values ($1)', [BUSINESS]);
});
afterAll(() => db.close());

const addJob = `insert into jobs (business_id, title, workflow_stage_key) values ('${BUSINESS}', 'Boiler', 'scheduled')`;

test('the types that the app is checked with are those of the schema', async () => {
  const written = await readFile(new URL('../data/database.types.ts', import.meta.url), 'utf8');
  expect(written).toBe(databaseTypes(await readSchema(db)));
});

test('a change is announced once it is committed, and never when it is undone', async () => {
  const heard: Change[] = [];
  const stop = db.onChange((change) => heard.push(change));
  await db
    .transaction(async (sql) => {
      await sql.query(addJob);
      throw new Error('undone');
    })
    .catch(() => undefined);
  await db.transaction(async (sql) => {
    await sql.query(addJob);
    await sql.query(addJob);
    expect(heard).toEqual([]);
  });
  stop();
  await db.query(addJob);
  expect(heard).toEqual([{ table: 'jobs', businessId: BUSINESS }]);
});

test('transactions wait for one another, and none keeps the rights of the one before', async () => {
  const steps: string[] = [];
  const slowly = (name: string) =>
    db.as({ role: 'anon' }, async (sql) => {
      steps.push(`${name} begins`);
      await new Promise((resolve) => setTimeout(resolve, 5));
      const [row] = await sql.query<{ role: string }>('select current_user::text as role');
      steps.push(`${name} ends as ${row?.role}`);
    });
  const [, , [service]] = await Promise.all([
    slowly('first'),
    slowly('second'),
    db.query<{ role: string }>('select current_user::text as role'),
  ]);
  expect(steps).toEqual(['first begins', 'first ends as anon', 'second begins', 'second ends as anon']);
  expect(service?.role).toBe('postgres');
});

test('a transaction that asks the database for a second one is told so instead of waiting for ever', async () => {
  await expect(db.transaction(() => db.query('select 1'))).rejects.toThrow('Inside a transaction');
});
