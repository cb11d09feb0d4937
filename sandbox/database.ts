import { AsyncLocalStorage } from 'node:async_hooks';
import { emptyDatabase } from './empty-database';

/** Whose rights a request runs with: a signed-in member, or somebody who only holds the public key. */
export interface Caller {
  role: 'anon' | 'authenticated';
  userId?: string;
}

export interface Sql {
  /** Numbers come back as numbers, instants and dates as the texts that the table interface answers. */
  query<Row = Record<string, unknown>>(text: string, values?: unknown[]): Promise<Row[]>;
}

export interface Change {
  table: string;
  businessId: string;
}

/** `query` and `transaction` run as the service itself, past row-level security. */
export interface Database extends Sql {
  transaction<T>(work: (sql: Sql) => Promise<T>): Promise<T>;
  /** One transaction with the caller's own rights. */
  as<T>(caller: Caller, work: (sql: Sql) => Promise<T>): Promise<T>;
  /** Hears of changes once they are committed; gives the function that ends it. */
  onChange(listener: (change: Change) => void): () => void;
  close(): Promise<void>;
}

export async function openDatabase(): Promise<Database> {
  const postgres = await emptyDatabase();
  await postgres.exec(`set timezone = 'UTC'`);

  const listeners = new Set<(change: Change) => void>();
  await postgres.listen('changes', (payload) => {
    const change: Change = JSON.parse(payload);
    for (const listener of listeners) listener(change);
  });

  // There is one connection, so a transaction that waits for a second one would wait for ever.
  const inTransaction = new AsyncLocalStorage<true>();
  const refuseNesting = () => {
    if (inTransaction.getStore()) throw new Error('Inside a transaction, use the sql that it was given');
  };

  const transaction = async <T>(work: (sql: Sql) => Promise<T>): Promise<T> => {
    refuseNesting();
    return postgres.transaction((open) => {
      const query = async <Row>(text: string, values?: unknown[]) =>
        (await open.query<Row>(text, values)).rows;
      return inTransaction.run(true, () => work({ query }));
    });
  };

  return {
    async query<Row>(text: string, values?: unknown[]) {
      refuseNesting();
      return (await postgres.query<Row>(text, values)).rows;
    },
    transaction,
    as: (caller, work) =>
      transaction(async (sql) => {
        await sql.query("select set_config('request.user_id', $1, true), set_config('role', $2, true)", [
          caller.userId ?? '',
          caller.role,
        ]);
        return work(sql);
      }),
    onChange(listener) {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
    close: () => postgres.close(),
  };
}
