import type { Sql } from '../../database';
import { BUSINESS } from './business';
import { ENGINEERS, memberId } from './team';

/** What Larkmoor has chosen on the web, and who lets their phone tell where they are. */
export async function chooseSettings(sql: Sql): Promise<void> {
  await sql.query(
    `insert into service.business_settings
       (business_id, accepted_payment_methods, iban, job_late_start_alert_minutes, digest_frequency)
     values ($1, '{card,bank_transfer,cash}', 'GB12 LARK 1234 5612 3456 78', 15, 'weekly')`,
    [BUSINESS],
  );
  // Marcus has not answered yet.
  await sql.query(
    `insert into service.location_consents (team_member_id, granted, app_version) select unnest($1::uuid[]), true, '0.1.0'`,
    [ENGINEERS.filter((engineer) => engineer !== 'marcus').map(memberId)],
  );
}
