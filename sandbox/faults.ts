import { setTimeout as pause } from 'node:timers/promises';
import { z } from 'zod';

export const faultSchema = z.object({
  // The whole path of the request; "*" stands for one step of it.
  path: z.string().startsWith('/'),
  method: z.string().optional(),
  // Only requests with this user's token.
  userId: z.string().optional(),
  // How many requests it meets; one when absent.
  times: z.number().int().positive().optional(),
  // Milliseconds that the request waits before anything else happens.
  delay: z.number().nonnegative().optional(),
  // A status answers in the service's place, and nothing is done. "lost" does the work and cuts the
  // connection instead of answering; "unreachable" cuts it at once.
  answer: z.union([z.number().int().min(400).max(599), z.enum(['lost', 'unreachable'])]).optional(),
  // The body that goes with a status.
  body: z.unknown().optional(),
});

/** What goes wrong with the next requests that match. */
export type Fault = z.infer<typeof faultSchema>;

export interface Faults {
  add(fault: Fault): Promise<void>;
  clear(): Promise<void>;
  /** Cuts the live-change sockets, of one business or of all. */
  dropSockets(businessId?: string): Promise<void>;
  /** Refuses the user's access tokens until the client renews its session. */
  lapseTokens(userId: string): Promise<void>;
  /** Signs the user out everywhere, as another device can; their tokens have expired since. */
  endSessions(userId: string): Promise<void>;
}

/** The faults that wait for a request to meet. */
interface FaultList {
  add(fault: Fault): void;
  clear(): void;
  /** Gives the answer to send, or null for a connection that breaks. */
  around(
    request: Request,
    userId: string | undefined,
    work: () => Promise<Response>,
  ): Promise<Response | null>;
}

export function createFaultList(): FaultList {
  let waiting: { fault: Fault; left: number }[] = [];

  function take(request: Request, userId: string | undefined): Fault | undefined {
    const { pathname } = new URL(request.url);
    const met = waiting.find(
      ({ fault }) =>
        (fault.method ?? request.method) === request.method &&
        (fault.userId ?? userId) === userId &&
        matches(fault.path, pathname),
    );
    if (!met) return undefined;
    met.left -= 1;
    waiting = waiting.filter((entry) => entry.left > 0);
    return met.fault;
  }

  return {
    add(fault) {
      waiting.push({ fault, left: fault.times ?? 1 });
    },
    clear() {
      waiting = [];
    },

    async around(request, userId, work) {
      const fault = request.method === 'OPTIONS' ? undefined : take(request, userId);
      if (fault?.delay) await pause(fault.delay);
      if (fault?.answer === 'unreachable') return null;
      if (typeof fault?.answer === 'number') {
        return Response.json(fault.body ?? refusalBody(fault.answer), { status: fault.answer });
      }
      const response = await work();
      return fault?.answer === 'lost' ? null : response;
    },
  };
}

function matches(pattern: string, path: string): boolean {
  const steps = path.split('/');
  const wanted = pattern.split('/');
  return wanted.length === steps.length && wanted.every((step, at) => step === '*' || step === steps[at]);
}

const TABLE_CODES: Record<number, string> = { 401: 'PGRST303', 403: '42501', 409: '23505' };

/** Readable by the clients of the table interface and of the service's own API alike. */
function refusalBody(status: number) {
  const message = `Refused on purpose with ${status}`;
  return { error: message, message, code: TABLE_CODES[status] ?? `http_${status}` };
}
