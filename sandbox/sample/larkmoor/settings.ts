/*
 * Writes the settings of the business, the consents to share a location, and the rates of pay
 * straight into the database with three statements, run one after the other. All are plain inserts
 * without a conflict clause.
 */
import type { Sql } from '../../database';
import { BUSINESS } from './business';
import { ENGINEERS, type MemberKey, memberId } from './team';

/** In pence. Nobody has got round to Jamie's. */
const PAY: [MemberKey, object][] = [
  ['helen', { type: 'unpaid' }],
  ['joanne', { type: 'salary', salary: 3_420_000, period: 'year' }],
  ['sam', { type: 'hourly', hourly: 1450 }],
  ['tom', { type: 'hourly', hourly: 2400 }],
  ['priya', { type: 'hourly', hourly: 2150 }],
  ['callum', { type: 'hourly', hourly: 1980 }],
  ['ewa', { type: 'hourly', hourly: 1980 }],
  ['marcus', { type: 'hourly', hourly: 1790 }],
  ['derek', { type: 'salary', salary: 52_000, period: 'week' }],
];

/** What Larkmoor has chosen on the web, and who lets their phone tell where they are. */
export async function chooseSettings(sql: Sql): Promise<void> {
  // Only the business id is a parameter; the choices themselves stand in the statement, in the
  // order of the columns above them.
  await sql.query(
    `insert into service.business_settings
       (business_id, accepted_payment_methods, iban, job_late_start_alert_minutes, digest_frequency,
        auto_clock_enabled, texts_come_from, review_link)
     values ($1, '{card,bank_transfer,cash}', 'GB12 LARK 1234 5612 3456 78', 15, 'weekly', true, 'Larkmoor',
       'https://reviews.example/larkmoor')`,
    [BUSINESS],
  );
  // Marcus has not answered yet.
  await sql.query(
    `insert into service.location_consents (team_member_id, granted, app_version) select unnest($1::uuid[]), true, '0.1.0'`,
    [ENGINEERS.filter((engineer) => engineer !== 'marcus').map(memberId)],
  );
  // One JSON text carries all the rates. Keys that a person lacks become null, so an hourly rate
  // has no salary or period. The columns are matched by position, so the list after pay must keep
  // the order of the insert.
  await sql.query(
    `insert into service.pay_rates (team_member_id, pay_type, hourly_rate_cents, salary_cents, salary_period)
     select * from jsonb_to_recordset($1) as pay (id uuid, type text, hourly int, salary int, period text)`,
    [JSON.stringify(PAY.map(([who, pay]) => ({ id: memberId(who), ...pay })))],
  );
}
