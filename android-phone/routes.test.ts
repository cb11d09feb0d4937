import { globSync } from 'node:fs';
import { test } from 'vitest';
import { BACKEND_KEY } from '@/data/config';
import type { Database } from '@/data/database.types';
import { SESSION_KEY } from '@/data/session/secure-session-storage';
import { PASSWORD } from '@/sandbox/sample';
import { newDevice } from './device';
import { openApp, phoneOf, sandbox } from './testing';

/** Whose record an address names, by the folder of its route. */
const RECORDS: Record<string, keyof Database['public']['Tables']> = {
  agreement: 'customer_maintenance_plans',
  asset: 'customer_equipment',
  bundles: 'bundles',
  catalogue: 'materials',
  customer: 'customers',
  email: 'email_messages',
  estimate: 'estimates',
  'estimate-templates': 'estimate_templates',
  invoice: 'invoices',
  job: 'jobs',
  'job/photo': 'job_photos',
  'maintenance-plans': 'maintenance_plans',
  message: 'chat_channels',
  property: 'properties',
  'purchase-orders': 'purchase_orders',
  subcontractors: 'subcontractors',
  'supplier-invoices': 'supplier_invoices',
  support: 'support_tickets',
  team: 'team_members',
  timesheet: 'time_entries',
  vehicles: 'vehicles',
  warehouses: 'warehouses',
};

const { secrets } = await phoneOf({ email: 'helen@larkmoor.example', password: PASSWORD });

const { access_token: accessToken } = JSON.parse(secrets.get(SESSION_KEY) ?? '');

/** The address of a route, with a record that the owner may see where it names one. */
async function addressOf(route: string): Promise<string> {
  if (!route.includes('[')) return route;
  const folder = Object.keys(RECORDS).findLast((name) => route.startsWith(`${name}/`)) ?? route;
  const answer = await fetch(`${sandbox.url}/rest/v1/${RECORDS[folder]}?select=id&limit=1`, {
    headers: { apikey: BACKEND_KEY, authorization: `Bearer ${accessToken}` },
  });
  const [record] = await answer.json();
  return route.replace('[kind]', 'material').replace(/\[\w+\]/, record.id);
}

const routes = globSync('**/*.tsx', { cwd: 'routes', exclude: ['**/_layout.tsx', '**/+not-found.tsx'] });

test.each(routes.map((route) => route.replace(/\.tsx$|\([^)]*\)\/|\/?index\.tsx$/g, '')))(
  '/%s opens by its address',
  async (route) => {
    const link = `tavrel:///${await addressOf(route)}`;
    const app = openApp({ ...newDevice(), secrets: new Map(secrets) }, { link });
    await app.settled();
  },
);

test.each([
  ['a day that is none', 'timesheet/new?memberId=x&date=2026-99-99'],
  ['a text twice', 'email/new?subject=a&subject=b&body=a&body=b'],
])('a link that names %s does not end the app', async (_, address) => {
  const app = openApp({ ...newDevice(), secrets: new Map(secrets) }, { link: `tavrel:///${address}` });
  await app.settled();
});
