import { createClient } from '@supabase/supabase-js';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { BACKEND_KEY } from '@/data/config';
import type { Database as Types } from '@/data/database.types';
import {
  type InvoiceAmounts,
  invoiceStatusForPaid,
  invoiceTotalsToFreeze,
  ledgerPaidTotal,
  type PaymentLedgerEntry,
  toCents,
} from '@/rules';
import { type Sandbox, startSandbox } from '../server';
import { readSchema } from '../tables/schema';
import { totpCode } from '../totp';
import { AUTHENTICATOR_KEY, PASSWORD } from '.';
import { makeCalendar } from './calendar';
import { ZONE } from './larkmoor/business';
import { makeCustomers } from './larkmoor/customers';
import { makeHours } from './larkmoor/hours';
import { makeVisits } from './larkmoor/visits';

let sandbox: Sandbox;
beforeAll(async () => {
  sandbox = await startSandbox({ port: 0, sample: true });
});
afterAll(() => sandbox.close());

async function signInAs(email: string) {
  const client = createClient<Types>(sandbox.url, BACKEND_KEY, {
    auth: { persistSession: false, autoRefreshToken: false },
  });
  const { data, error } = await client.auth.signInWithPassword({ email, password: PASSWORD });
  if (error) throw error;
  return { client, userId: data.user.id };
}

test('everybody who works outside has a route today, in more than one stage', async () => {
  const routes = await sandbox.db.query<{ full_name: string; jobs: number; stages: number }>(
    `select member.full_name, count(job.id) as jobs, count(distinct job.workflow_stage_key) as stages
     from team_members member
     join businesses business on business.id = member.business_id
     left join jobs job on member.id = any (job.assigned_team_member_ids)
       and (job.scheduled_start at time zone timezone)::date = (now() at time zone timezone)::date
     where member.is_active and member.role in ('technician', 'lead_technician', 'apprentice')
     group by member.id`,
  );
  expect(routes).toHaveLength(8);
  expect(routes.filter(({ jobs, stages }) => jobs < 4 || stages < 2)).toEqual([]);
});

test('a technician finds today’s work with its customer, its place and photos that open', async () => {
  const { client } = await signInAs('callum@larkmoor.example');
  const { data } = await client
    .from('jobs')
    .select('title, customers(full_name), properties(address), job_photos(storage_path)')
    .eq('workflow_stage_key', 'on_site')
    .eq('title', 'Hot water cylinder change')
    .single();
  expect(data).toMatchObject({
    customers: { full_name: 'Imogen Sharrow' },
    properties: { address: { lat: expect.closeTo(51.46, 1), lng: expect.closeTo(-2.54, 1) } },
  });
  const photos = data?.job_photos.map((photo) => photo.storage_path) ?? [];
  const links = await client.storage.from('job-photos').createSignedUrls(photos, 60);
  const picture = await fetch(links.data?.[0]?.signedUrl ?? '');
  expect([...(await picture.bytes())].slice(1, 4)).toEqual([...Buffer.from('PNG')]);
});

test('the printed authenticator key opens the account that asks for a code', async () => {
  const { client } = await signInAs('joanne@larkmoor.example');
  const factorId = (await client.auth.mfa.listFactors()).data?.totp[0]?.id ?? '';
  const answer = await client.auth.mfa.challengeAndVerify({ factorId, code: totpCode(AUTHENTICATOR_KEY) });
  expect(answer.error).toBeNull();
});

test('invoices agree with the rules: totals, what is paid, and the status', async () => {
  type Invoice = InvoiceAmounts & { number: number; amount_paid: number; ledger: PaymentLedgerEntry[] };
  const invoices = await sandbox.db.query<Invoice>(
    `select invoices.*, array(
       select json_build_object('kind', kind, 'amount', amount) from invoice_payments where invoice_id = invoices.id
     ) as ledger from invoices where status not in ('draft', 'void')`,
  );
  expect(new Set(invoices.map((invoice) => invoice.status))).toEqual(
    new Set(['sent', 'partial', 'paid', 'overdue']),
  );
  for (const invoice of invoices) {
    const totals = invoiceTotalsToFreeze({ ...invoice, status: 'draft' });
    const paid = toCents(ledgerPaidTotal(invoice.ledger));
    expect(invoice).toMatchObject({ ...totals, amount_paid: paid / 100 });
    const status = invoiceStatusForPaid(invoice.status, paid, totals.total_cents);
    expect([invoice.number, status]).toEqual([invoice.number, invoice.status.replace('overdue', 'sent')]);
  }
});

test('every link finds its target, in the same business', async () => {
  const { tables, links: all } = await readSchema(sandbox.db);
  const links = all.filter((link) => tables.has(link.table));
  /** The business of a row; one without a business of its own belongs to its parent's. */
  const ownerOf = (table: string, row: string): string => {
    const columns = tables.get(table)?.columns;
    if (table === 'businesses') return `${row}.id`;
    if (columns?.has('business_id')) return `${row}.business_id`;
    const parent = links.find((link) => link.table === table && !columns?.get(link.column)?.nullable);
    if (!parent) throw new Error(`Whose is a row of ${table}?`);
    return `(select ${ownerOf(parent.target, `${row}_up`)} from ${parent.target} ${row}_up
      where ${row}_up.${parent.targetColumn} = ${row}.${parent.column})`;
  };
  const broken = await Promise.all(
    links.map(async ({ constraint, table, column, target, targetColumn }) => {
      const rows = await sandbox.db.query(
        `select 1 from ${table} near left join ${target} far on far.${targetColumn} = near.${column}
         where near.${column} is not null and ${ownerOf(table, 'near')} is distinct from ${ownerOf(target, 'far')}`,
      );
      return rows.length > 0 ? [constraint] : [];
    }),
  );
  expect(broken.flat()).toEqual([]);
  const strangers = await sandbox.db.query(
    `select 1 from jobs, unnest(assigned_team_member_ids) member_id
     left join team_members member on member.id = member_id where member.business_id is distinct from jobs.business_id`,
  );
  expect(strangers).toEqual([]);
});

test('nobody sees a neighbour’s data', async () => {
  const { tables } = await readSchema(sandbox.db);
  const owned = [...tables.values()].filter((table) => table.columns.has('business_id'));
  const { userId } = await signInAs('jutta@holtmark.example');
  const businesses = await sandbox.db.as({ role: 'authenticated', userId }, async (sql) => {
    const seen = owned.map(({ name }) => `select business_id from ${name}`);
    return sql.query(
      `select distinct name from (${seen.join(' union ')}) seen join businesses on id = business_id`,
    );
  });
  expect(businesses).toEqual([{ name: 'Holtmark Haustechnik' }]);
});

test.each([
  ['a Friday morning', '2026-06-12T07:20:00Z'],
  ['the first minutes of a Saturday', '2026-06-12T23:05:00Z'],
  ['the Sunday on which the clocks go forward', '2026-03-29T11:00:00Z'],
  ['New Year’s Eve at night', '2026-12-31T23:50:00Z'],
])('started on %s, everybody’s clock is believable, and the same the second time', (_, moment) => {
  const make = () => {
    const calendar = makeCalendar(ZONE, Date.parse(moment));
    return makeHours(calendar, makeVisits(calendar, makeCustomers(calendar))).time_entries ?? [];
  };
  const entries = make();
  expect(make()).toEqual(entries);

  const now = new Date(moment).toISOString();
  const wrong = entries.filter((entry, place) => {
    const { clock_in = '', clock_out, team_member_id } = entry;
    const next = entries.slice(place + 1).find((later) => later.team_member_id === team_member_id);
    const end = clock_out ?? now;
    return clock_in >= end || end > (next?.clock_in ?? now);
  });
  expect(wrong).toEqual([]);
});
