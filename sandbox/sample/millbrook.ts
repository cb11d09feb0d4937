import type { Sql } from '../database';
import { makeCalendar } from './calendar';
import { namedId } from './seeded';
import { foundFirm, STAGES } from './small-firm';
import { store, type UserIds } from './store';

/** A caretakers' firm with far more jobs than a phone should ever load at once, for speed tests. */
const id = (...name: string[]) => namedId('millbrook', ...name);
const BUSINESS = id('business');

export const CONSTANCE = { name: 'Constance Hale', email: 'constance@millbrook.example' };
export const RAFFERTY = { name: 'Rafferty Bloom', email: 'rafferty@millbrook.example' };

const JOBS = 5000;
const JOBS_A_DAY = 20;
const DAYS_AHEAD = 15;
const FLATS = 400;

const TITLES = [
  'Boiler service',
  'Dripping tap',
  'Cold radiator',
  'Blocked drain',
  'No hot water',
  'Smoke alarm',
];

/** The id of row n, with the digits that make a UUID a valid one. */
const rowId = (kind: string, n: string) =>
  `overlay(overlay(md5('millbrook ${kind}' || ${n}) placing '4' from 13) placing 'a' from 17)::uuid`;

export async function loadMillbrook(sql: Sql, users: UserIds) {
  const calendar = makeCalendar('Europe/London');
  const firm = foundFirm(
    {
      id,
      business: { name: 'Millbrook Property Care', currency: 'GBP', timezone: calendar.zone },
      stages: STAGES,
      roleName: 'Caretaker',
      owner: CONSTANCE,
      technician: RAFFERTY,
      joinedAt: calendar.ago(0),
    },
    users,
  );
  await store(sql, firm);
  // Made by formula, their links hold; checking and announcing each would take three times as long.
  await sql.query(`set local session_replication_role = replica`);
  await sql.query(
    `insert into customers (id, business_id, full_name, phone)
     select ${rowId('customer', 'n')}, $1, 'Flat ' || n, '+44 7700 900' || 600 + n % 400
     from generate_series(1, ${FLATS}) n`,
    [BUSINESS],
  );
  await sql.query(
    `insert into properties (id, customer_id, label, is_primary, address)
     select ${rowId('site', 'n')}, ${rowId('customer', 'n')}, 'Flat ' || n, true, jsonb_build_object(
       'line1', n || ' Millbrook Court', 'city', 'Bristol', 'region', '', 'postalCode', 'BS2 0OK', 'country', 'GB',
       'lat', 51.45 + n % 20 / 1000.0, 'lng', -2.58 + n / 20 / 1000.0)
     from generate_series(1, ${FLATS}) n`,
  );
  await sql.query(
    `insert into jobs (id, business_id, number, title, trade_config_id, workflow_stage_key, scheduled_start,
       scheduled_end, customer_id, property_id, assigned_team_member_ids, created_at)
     select ${rowId('job', 'n')}, $1, n, ($2::text[])[1 + n % cardinality($2::text[])], $3,
       case when day < 0 or day = 0 and place < 8 then 'completed' else 'scheduled' end,
       start, start + interval '25 minutes', ${rowId('customer', 'flat')}, ${rowId('site', 'flat')},
       array[$4::uuid], least(start - interval '6 days', now())
     from generate_series(1, ${JOBS}) n
     cross join lateral (select
       ${DAYS_AHEAD} - (${JOBS} - n) / ${JOBS_A_DAY} as day, n % ${JOBS_A_DAY} as place, 1 + n % ${FLATS} as flat) slot
     cross join lateral (
       select ($5::date + day + time '07:30' + place * interval '30 minutes') at time zone $6 as start) moment`,
    [BUSINESS, TITLES, id('workflow'), id('member', RAFFERTY.name), calendar.today, calendar.zone],
  );
  await sql.query(`set local session_replication_role = origin`);
}
