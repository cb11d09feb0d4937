import { z } from 'zod';
import type { Database } from './database';
import { type Faults, faultSchema } from './faults';

const query = z.object({ text: z.string(), values: z.array(z.unknown()).optional() });
const harm = z.discriminatedUnion('name', [
  z.object({ name: z.literal('add'), value: faultSchema }),
  z.object({ name: z.literal('clear') }),
  z.object({ name: z.literal('dropSockets'), value: z.string().optional() }),
  z.object({ name: z.literal('lapseTokens'), value: z.string() }),
  z.object({ name: z.literal('endSessions'), value: z.string() }),
]);

/** Lets tests in other processes look at what is stored, and do harm on purpose. */
export async function handleTesting(request: Request, db: Database, faults: Faults): Promise<Response> {
  // Everything is allowed here, so it must not be open to a page that happens to run in a browser.
  if (request.headers.has('origin')) return Response.json({ message: 'Not for browsers' }, { status: 403 });
  try {
    const body: unknown = await request.json();
    switch (new URL(request.url).pathname) {
      case '/sandbox/query': {
        const { text, values } = query.parse(body);
        return Response.json(await db.query(text, values));
      }
      case '/sandbox/faults':
        await doHarm(harm.parse(body), faults);
        return Response.json(null);
      default:
        return Response.json({ message: 'Not found' }, { status: 404 });
    }
  } catch (error) {
    return Response.json(
      { message: error instanceof Error ? error.message : String(error) },
      { status: 400 },
    );
  }
}

function doHarm(order: z.infer<typeof harm>, faults: Faults): Promise<void> {
  switch (order.name) {
    case 'add':
      return faults.add(order.value);
    case 'clear':
      return faults.clear();
    case 'dropSockets':
      return faults.dropSockets(order.value);
    case 'lapseTokens':
      return faults.lapseTokens(order.value);
    case 'endSessions':
      return faults.endSessions(order.value);
  }
}
