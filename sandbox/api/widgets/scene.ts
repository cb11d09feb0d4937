import type { Translator } from '@/i18n';
import { type ZonedWindow, zonedDayWindow, zonedMonthWindow, zonedToday } from '@/rules';
import { type PermissionKey, roleHasPermission } from '@/rules/permissions';
import type { DashboardPayload } from '@/rules/schemas/dashboard-payload';
import type { Sql } from '../../database';
import { textsIn } from '../../texts';
import type { MemberCall } from '../frame';

/** What every widget is made of. */
export interface Scene {
  sql: Sql;
  businessId: string;
  memberId: string;
  userId: string;
  may: (permission: PermissionKey) => boolean;
  /** Writes in the business's language. */
  t: Translator;
  /** In which days are written. */
  locale: string;
  currency: string | undefined;
  zone: string;
  /** A day key, on the business's clocks like the windows. */
  today: string;
  day: ZonedWindow;
  month: ZonedWindow;
}

export type Widget = (scene: Scene) => Promise<DashboardPayload>;

/** More than that is for the pages behind. */
export const MOST_ROWS = 5;

export async function openScene({ db, member, userId }: MemberCall): Promise<Scene> {
  const [business] = await db.query<{
    language: string | null;
    timezone: string | null;
    currency: string | null;
  }>(`select language, timezone, currency from businesses where id = $1`, [member.businessId]);
  const zone = business?.timezone ?? 'UTC';
  const today = zonedToday(zone);
  const language = business?.language ?? null;
  return {
    sql: db,
    businessId: member.businessId,
    memberId: member.id,
    userId,
    may: (permission) => roleHasPermission(member.permissions, permission),
    t: textsIn(language),
    // English as in the places where the sandbox's businesses are.
    locale: language ?? 'en-GB',
    currency: business?.currency ?? undefined,
    zone,
    today,
    day: zonedDayWindow(today, zone),
    month: zonedMonthWindow(zone),
  };
}
