import { createClient, type SupabaseClient } from '@supabase/supabase-js';
import { BACKEND_KEY } from '@/data/config';
import type { Database as Types } from '@/data/database.types';
import type { PermissionKey } from '@/rules/permissions';
import { createAccounts } from './accounts';
import type { Sql } from './database';
import type { Faults } from './faults';
import { insertRow, type NewRow, type Row } from './rows';
import { STAGES, TECHNICIAN } from './sample/small-firm';

/** The sandbox as tests use it: the one of `startSandbox`, or one in another process. */
export interface TestSandbox {
  url: string;
  db: Sql;
  faults: Faults;
}

/** Reaches a sandbox that another process started with `testing: true`. */
export function connectSandbox(url: string): TestSandbox {
  const post = async (path: string, body: object) => {
    const response = await fetch(`${url}/sandbox/${path}`, { method: 'POST', body: JSON.stringify(body) });
    const answer = await response.json();
    if (!response.ok) throw new Error(answer.message);
    return answer;
  };
  const harm = (name: keyof Faults) => (value?: unknown) => post('faults', { name, value });
  return {
    url,
    db: { query: (text, values) => post('query', { text, values }) },
    faults: {
      add: harm('add'),
      clear: harm('clear'),
      dropSockets: harm('dropSockets'),
      lapseTokens: harm('lapseTokens'),
      endSessions: harm('endSessions'),
    },
  };
}

const NAMES = ['Anna Bell', 'Tom Reed', 'Priya Shah', 'Owen Clarke', 'Marta Nowak', 'Lewis Grant'];
const PASSWORD = 'warm-boiler-42';

export interface NewMember {
  /** "owner" holds every permission; a technician when absent. */
  role?: string;
  permissions?: readonly PermissionKey[];
  name?: string;
}

export interface TestMember {
  id: string;
  userId: string;
  name: string;
  email: string;
  password: string;
}

/** The beginning of a picture: the service looks at what a file holds, not at its name. */
export const PHOTO = 'GIF89a';

type NewJob = Partial<NewRow<'jobs'>>;

/** A list as long as the given one, so that its items can be taken apart by name. */
type Each<List extends readonly unknown[], Item> = { -readonly [Place in keyof List]: Item };

interface TestBusiness<Members extends readonly unknown[], Jobs extends readonly unknown[]> {
  id: string;
  members: Each<Members, TestMember>;
  customer: Row<'customers'>;
  property: Row<'properties'>;
  jobs: Each<Jobs, Row<'jobs'>>;
}

/**
 * A small business of the test's own: its members with accounts and roles, a workflow, a customer with a
 * home, and jobs that everybody is on; by default one today at noon, one tomorrow and one without a date.
 *
 *     const { members: [owner, tom], jobs: [job] } = await createBusiness(sandbox, {
 *       members: [{ role: 'owner' }, { permissions: ['jobs:read'] }],
 *     });
 */
export async function createBusiness<
  const Members extends readonly NewMember[] = readonly [{ role: 'owner' }],
  const Jobs extends readonly NewJob[] = ReturnType<typeof usualJobs>,
>(
  { db }: Pick<TestSandbox, 'db'>,
  wanted: { members?: Members; jobs?: Jobs; business?: NewRow<'businesses'> } = {},
): Promise<TestBusiness<Members, Jobs>> {
  const business = await insertRow(db, 'businesses', {
    name: 'Bell & Reed Heating',
    timezone: 'Europe/London',
    currency: 'GBP',
    ...wanted.business,
  });
  const inBusiness = { business_id: business.id };
  const members = await hire(db, business.id, wanted.members ?? [{ role: 'owner' }]);
  const trade = await insertRow(db, 'trade_configs', { ...inBusiness, workflow_stages: STAGES });

  const customer = await insertRow(db, 'customers', {
    ...inBusiness,
    full_name: 'Grace Holloway',
    phone: '+44 1632 960147',
    email: 'grace.holloway@customer.example',
  });
  const property = await insertRow(db, 'properties', {
    customer_id: customer.id,
    label: 'Home',
    is_primary: true,
    address: { line1: '14 Mill Lane', city: 'Whitford', postalCode: 'WF4 2QT', lat: 51.4816, lng: -0.1263 },
  });

  const jobs: Row<'jobs'>[] = [];
  for (const job of wanted.jobs ?? usualJobs()) {
    jobs.push(
      await insertRow(db, 'jobs', {
        ...inBusiness,
        number: 1001 + jobs.length,
        title: 'Boiler repair',
        trade_config_id: trade.id,
        workflow_stage_key: 'scheduled',
        customer_id: customer.id,
        property_id: property.id,
        assigned_team_member_ids: members.map((member) => member.id),
        ...job,
      }),
    );
  }
  return {
    id: business.id,
    members: members as Each<Members, TestMember>,
    customer,
    property,
    jobs: jobs as Each<Jobs, Row<'jobs'>>,
  };
}

async function hire(db: Sql, businessId: string, wanted: readonly NewMember[]): Promise<TestMember[]> {
  const inBusiness = { business_id: businessId };
  const roleKeys = new Set<string>();
  const members: TestMember[] = [];
  for (const { role = 'technician', permissions = TECHNICIAN, ...member } of wanted) {
    const place = members.length;
    const name = member.name ?? NAMES[place % NAMES.length] ?? '';
    const email = `${name.toLowerCase().replaceAll(/[^a-z]+/g, '.')}.${place}@${businessId}.example`;
    const [userId = ''] = await createAccounts(db, [{ email, password: PASSWORD }]);

    // Two technicians may hold different permissions, so each has a role row of their own.
    const key = roleKeys.has(role) ? `${role}_${place}` : role;
    roleKeys.add(key);
    const ownRole =
      role !== 'owner' &&
      (await insertRow(db, 'business_roles', {
        ...inBusiness,
        key,
        name: role,
        permissions: [...permissions],
      }));
    const { id } = await insertRow(db, 'team_members', {
      ...inBusiness,
      user_id: userId,
      role: ownRole ? ownRole.key : role,
      role_id: ownRole ? ownRole.id : null,
      full_name: name,
      email,
      joined_at: new Date().toISOString(),
    });
    members.push({ id, userId, name, email, password: PASSWORD });
  }
  return members;
}

function usualJobs(): [NewJob, NewJob, NewJob] {
  const noon = (days: number, hours = 0) => {
    const at = new Date();
    at.setDate(at.getDate() + days);
    at.setHours(12 + hours, 0, 0, 0);
    return at.toISOString();
  };
  return [
    { title: 'Annual boiler service', scheduled_start: noon(0), scheduled_end: noon(0, 1) },
    { title: 'Leaking radiator valve', scheduled_start: noon(1), scheduled_end: noon(1, 1) },
    { title: 'New bathroom: first look' },
  ];
}

/** A client of the hosted backend that the member has signed in to. */
export async function signIn({ url }: Pick<TestSandbox, 'url'>, { email, password }: TestMember) {
  const client = createClient<Types>(url, BACKEND_KEY, {
    auth: { persistSession: false, autoRefreshToken: false },
  });
  const { error } = await client.auth.signInWithPassword({ email, password });
  if (error) throw error;
  return client;
}

/** Sends requests to the service's own API under the client's session; a form goes as it is. */
export async function apiOf({ url }: Pick<TestSandbox, 'url'>, client: SupabaseClient<Types>) {
  const { data } = await client.auth.getSession();
  return async (method: string, path: string, body?: object, idempotencyKey?: string) => {
    const headers = new Headers({ authorization: `Bearer ${data.session?.access_token}` });
    if (idempotencyKey) headers.set('idempotency-key', idempotencyKey);
    const response = await fetch(`${url}/api/mobile${path}`, {
      method,
      headers,
      body: body instanceof FormData ? body : JSON.stringify(body),
    });
    const text = await response.text();
    return { status: response.status, body: text ? JSON.parse(text) : null };
  };
}
