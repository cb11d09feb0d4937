/*
 * Reads and saves what a business sets up for itself: colours, payment details, alerts and the
 * digest. Colours live on the businesses row, the rest in one service.business_settings row per
 * business. That row comes into being the first time settingsOf is called, so the handlers that
 * update it call settingsOf first. Bodies and answers are translated by hand between the names of
 * the API and those of the columns.
 */
import { z } from 'zod';
import { DIGEST_SECTION_IDS } from '@/rules';
import { roleHasPermission } from '@/rules/permissions';
import { businessOwnerSettingsSchema } from '@/rules/web/schemas/business';
import type { Sql } from '../database';
import { type MemberCall, type Route, readBody } from './frame';

export const settingsRoutes: Route[] = [
  ['PUT', '/settings/appearance', 'business:manage', saveColours],
  ['GET', '/settings/payments', 'member', readPayments],
  ['PUT', '/settings/payments', 'business:manage', savePayments],
  ['GET', '/settings/account', 'business:manage', readAccount],
  ['PUT', '/settings/alerts', 'business:manage', saveAlerts],
];

/**
 * Six hex digits after the #, in either case: #1a2B3c passes, #fff does not. Null is accepted and
 * stored, which clears the colour.
 */
const colour = z
  .string()
  .regex(/^#[0-9a-f]{6}$/i)
  .nullable();

async function saveColours(call: MemberCall) {
  const colours = z.object({ backgroundColor: colour, primaryColor: colour });
  const { backgroundColor, primaryColor } = await readBody(call, colours);
  await call.db.query(`update businesses set background_color = $2, primary_color = $3 where id = $1`, [
    call.member.businessId,
    backgroundColor,
    primaryColor,
  ]);
}

/**
 * The fields carry the column names, because rows come straight from a returning * without
 * renaming.
 */
interface BusinessSettings {
  accepted_payment_methods: string[];
  iban: string | null;
  job_late_start_alert_minutes: number | null;
  job_overdue_progress_alert_minutes: number | null;
  job_reminder_minutes_before: number | null;
  digest_frequency: 'off' | 'daily' | 'weekly';
  digest_sections: string[] | null;
  purge_after: Date | null;
  review_link: string | null;
  /** Null in a business that sends no text messages. */
  texts_come_from: string | null;
  text_replies_go_nowhere: boolean;
}

/** What a business has chosen on the web app; one that has chosen nothing has the defaults. */
export async function settingsOf(sql: Sql, businessId: string): Promise<BusinessSettings> {
  // The update on conflict changes nothing, but it is needed: with do nothing, Postgres would
  // return no row for a business that already has settings. This way one statement gives the row
  // whether it is new or old.
  const [row] = await sql.query<BusinessSettings>(
    `insert into service.business_settings (business_id) values ($1)
     on conflict (business_id) do update set business_id = excluded.business_id returning *`,
    [businessId],
  );
  if (!row) throw new Error('A business has settings.');
  return row;
}

/**
 * Any member may read this while saving takes business:manage, so canManage tells the app whether
 * to offer the change.
 */
async function readPayments({ db, member }: MemberCall) {
  const settings = await settingsOf(db, member.businessId);
  return {
    acceptedPaymentMethods: settings.accepted_payment_methods,
    iban: settings.iban,
    canManage: roleHasPermission(member.permissions, 'business:manage'),
  };
}

async function savePayments(call: MemberCall) {
  const payments = z.object({
    acceptedPaymentMethods: z.array(z.string()),
    iban: businessOwnerSettingsSchema.shape.iban.nullable(),
  });
  const { acceptedPaymentMethods, iban } = await readBody(call, payments);
  // Called for its side effect: without a row, the update below would match nothing and the choice
  // would be lost silently.
  await settingsOf(call.db, call.member.businessId);
  await call.db.query(
    `update service.business_settings set accepted_payment_methods = $2, iban = $3 where business_id = $1`,
    [call.member.businessId, acceptedPaymentMethods, iban],
  );
}

async function readAccount({ db, member }: MemberCall) {
  const settings = await settingsOf(db, member.businessId);
  return {
    alerts: {
      job_late_start_alert_minutes: settings.job_late_start_alert_minutes,
      job_overdue_progress_alert_minutes: settings.job_overdue_progress_alert_minutes,
      job_reminder_minutes_before: settings.job_reminder_minutes_before,
      digest_frequency: settings.digest_frequency,
      digest_sections: settings.digest_sections ?? undefined,
    },
  };
}

/**
 * One rule serves all three alert times; null is a value of its own and gets stored.
 */
const minutes = businessOwnerSettingsSchema.shape.jobLateStartAlertMinutes.nullable();
const alerts = z.object({
  jobLateStartAlertMinutes: minutes,
  jobOverdueProgressAlertMinutes: minutes,
  jobReminderMinutesBefore: minutes,
  digestFrequency: z.enum(['off', 'daily', 'weekly']).optional(),
  digestSections: z.array(z.enum([...DIGEST_SECTION_IDS])).optional(),
});

/**
 * The satisfies clause makes the compiler demand a column for each field of the alerts schema.
 * These names are put into the SQL text in saveAlerts, so they must stay constants and not come
 * from a body.
 */
const ALERT_COLUMNS = {
  jobLateStartAlertMinutes: 'job_late_start_alert_minutes',
  jobOverdueProgressAlertMinutes: 'job_overdue_progress_alert_minutes',
  jobReminderMinutesBefore: 'job_reminder_minutes_before',
  digestFrequency: 'digest_frequency',
  digestSections: 'digest_sections',
} satisfies Record<keyof z.infer<typeof alerts>, string>;

/** Changes only what the body names. */
async function saveAlerts(call: MemberCall) {
  const changes = await readBody(call, alerts);
  await settingsOf(call.db, call.member.businessId);
  for (const [name, column] of Object.entries(ALERT_COLUMNS)) {
    const value = changes[name as keyof typeof ALERT_COLUMNS];
    // Undefined means the body did not name the field, null that it is to be emptied. With
    // jobReminderMinutesBefore null and digestFrequency left out, the reminder becomes null and
    // the frequency stays as it was.
    if (value === undefined) continue;
    await call.db.query(`update service.business_settings set ${column} = $2 where business_id = $1`, [
      call.member.businessId,
      value,
    ]);
  }
}
