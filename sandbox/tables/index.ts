import { z } from 'zod';
import type { Caller, Database } from '../database';
import { type Answer, callStatement, type Statement, selectStatement } from './reading';
import { Refusal, refusalOf } from './refusal';
import { parseRequest, type Read } from './request';
import { readSchema, type Schema } from './schema';
import { deleteStatement, insertStatement, type Row, updateStatement } from './writing';

const schemas = new WeakMap<Database, Promise<Schema>>();

function schemaOf(db: Database): Promise<Schema> {
  const schema = schemas.get(db) ?? readSchema(db);
  schemas.set(db, schema);
  return schema;
}

async function rowOf(request: Request): Promise<Row> {
  const row = z.record(z.string(), z.unknown()).safeParse(await request.json().catch(() => null));
  if (!row.success) throw new Refusal(400, 'PGRST102', 'The body is not an object');
  return row.data;
}

interface Task {
  read: Read;
  statement: Statement;
  /** The answer's status when all went well. */
  status: number;
}

async function taskOf(request: Request, schema: Schema, prefer: string[]): Promise<Task> {
  const { pathname, searchParams: params } = new URL(request.url);
  const [, call, name = ''] = /([^/]+\/)?([^/]*)$/.exec(pathname) ?? [];
  const read = parseRequest(params);
  const total = prefer.includes('count=exact');

  if (call === 'rpc/') {
    const procedure = schema.procedures.get(name);
    if (!procedure) throw new Refusal(404, 'PGRST202', `There is no function "${name}"`);
    if (request.method !== 'POST') throw new Refusal(405, 'PGRST101', 'Functions are called with POST');
    const wanted = { rows: !prefer.includes('return=minimal'), total };
    return {
      read,
      status: 200,
      statement: callStatement(schema, procedure, await rowOf(request), read, wanted),
    };
  }

  const wanted = { rows: request.method === 'GET' || prefer.includes('return=representation'), total };
  const changed = wanted.rows ? 200 : 204;
  switch (request.method) {
    case 'GET':
    case 'HEAD':
      return { read, status: 200, statement: selectStatement(schema, name, read, wanted) };
    case 'POST':
      if (params.has('on_conflict') || prefer.some((wish) => wish.startsWith('resolution='))) {
        throw new Refusal(400, 'PGRST100', 'The sandbox only adds rows that are new');
      }
      return {
        read,
        status: 201,
        statement: insertStatement(schema, name, await rowOf(request), read, wanted),
      };
    case 'PATCH':
      return {
        read,
        status: changed,
        statement: updateStatement(schema, name, await rowOf(request), read, wanted),
      };
    case 'DELETE':
      return { read, status: changed, statement: deleteStatement(schema, name, read, wanted) };
    default:
      throw new Refusal(405, 'PGRST117', `Tables know no ${request.method}`);
  }
}

function answerWith({ read, status }: Task, { body, count, total }: Answer, single: boolean): Response {
  if (total !== null && read.offset > total) {
    throw new Refusal(416, 'PGRST103', 'The range begins after the last row', `There are ${total} rows`);
  }
  const range = count === 0 ? '*' : `${read.offset}-${read.offset + count - 1}`;
  const headers = {
    'content-type': 'application/json; charset=utf-8',
    'content-range': `${range}/${total ?? '*'}`,
  };
  const isPart = status === 200 && total !== null && count < total;
  const text = single ? body?.slice(1, -1) : body;
  return new Response(status === 204 ? null : (text ?? ''), { status: isPart ? 206 : status, headers });
}

/** The table interface: one request, one statement, run with the caller's own rights. */
export async function handleTables(request: Request, caller: Caller, db: Database): Promise<Response> {
  const prefer = (request.headers.get('prefer') ?? '').split(/\s*,\s*/);
  const single = request.headers.get('accept')?.startsWith('application/vnd.pgrst.object+json') ?? false;
  try {
    const task = await taskOf(request, await schemaOf(db), prefer);
    return await db.as(caller, async (sql) => {
      const [answer] = await sql.query<Answer>(task.statement.text, task.statement.values);
      if (!answer) throw new Error('The statement gave no answer');
      // Thrown inside the transaction, so that a write of more rows than the client expects is undone.
      if (single && answer.count !== 1) {
        throw new Refusal(
          406,
          'PGRST116',
          'JSON object requested, multiple (or no) rows returned',
          `The result contains ${answer.count} rows`,
        );
      }
      return answerWith(task, answer, single);
    });
  } catch (error) {
    const { status, code, message, details, hint } = refusalOf(error, caller.role === 'authenticated');
    return Response.json({ code, message, details, hint }, { status });
  }
}
