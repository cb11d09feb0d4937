/*
 * Answers the calls the app makes about itself: a live token, its version, push registration,
 * error reports, backup codes and announcements. Bodies go through readBody with a zod schema, and
 * the handlers for push tokens and error reports end there. Announcements work as a queue kept in
 * the database: the GET gives the first unread one, and marking it read makes the next GET move
 * on.
 */
import { z } from 'zod';
import app from '@/app.json';
import { spendBackupCode } from '../accounts';
import { type Call, type MemberCall, type Route, readBody, type UserCall } from './frame';
import { Refusal } from './refusal';

/** What the app calls for itself, whatever its member is working on. */
export const sessionRoutes: Route[] = [
  ['GET', '/ws-token', 'member', giveLiveToken],
  ['POST', '/push-tokens', 'member', keepPushToken],
  ['DELETE', '/push-tokens', 'user', dropPushToken],
  ['POST', '/log-error', 'anyone', keepErrorReport],
  ['GET', '/version', 'anyone', readVersion],
  ['POST', '/version', 'user', reportVersion],
  ['POST', '/mfa/backup-code', 'user', acceptBackupCode],
  ['GET', '/whats-new', 'member', readAnnouncement],
  ['POST', '/whats-new', 'member', markAnnouncementRead],
];

async function giveLiveToken({ live, userId, member }: MemberCall) {
  return { token: live.token({ userId, businessId: member.businessId }) };
}

// Nothing is pushed from here, and nobody reads the reports: what comes is only looked at.

async function keepPushToken(call: MemberCall) {
  await readBody(call, z.object({ token: z.string().min(1), platform: z.literal('android') }));
}

async function dropPushToken(call: UserCall) {
  await readBody(call, z.object({ token: z.string() }));
}

const errorReport = z.object({
  message: z.string(),
  stack: z.string().nullish(),
  device: z.record(z.string(), z.unknown()).nullish(),
});

async function keepErrorReport(call: Call) {
  await readBody(call, errorReport);
}

async function readVersion() {
  // No plain release version sorts below 0.0.0, so this minimum rules no release out.
  return { latest: app.expo.version, minimumSupported: '0.0.0', downloadUrl: null };
}

const versionReport = z.object({
  installId: z.string(),
  appVersion: z.string(),
  buildNumber: z.string().nullish(),
  osVersion: z.string().nullish(),
  deviceModel: z.string().nullish(),
});

async function reportVersion(call: UserCall) {
  await readBody(call, versionReport);
  // The answer is the same as for the GET, so one call both reports and checks.
  return readVersion();
}

async function acceptBackupCode(call: UserCall) {
  const { code } = await readBody(call, z.object({ code: z.string() }));
  // The refusal is thrown after the transaction has ended, so it rolls nothing back.
  const isAccepted = await call.db.transaction((sql) => spendBackupCode(sql, call.userId, code));
  if (!isAccepted) throw new Refusal(400, 'That backup code is wrong or has been used already.');
  return {};
}

async function readAnnouncement({ db, member, userId }: MemberCall) {
  // A null business_id addresses every business. With A published before B and both unread this
  // gives A, then B once A is marked; the id settles equal times.
  const [announcement] = await db.query(
    `select id, title, body, link from service.announcements
     where (business_id is null or business_id = $1)
       and id not in (select announcement_id from service.announcement_reads where user_id = $2)
     order by published_at, id limit 1`,
    [member.businessId, userId],
  );
  return { announcement: announcement ?? null };
}

async function markAnnouncementRead(call: MemberCall) {
  const { announcementId } = await readBody(call, z.object({ announcementId: z.uuid() }));
  // Selecting from announcements means that an unknown id inserts nothing, and marking the same
  // one twice changes nothing.
  await call.db.query(
    `insert into service.announcement_reads (announcement_id, user_id)
     select id, $2 from service.announcements where id = $1 on conflict do nothing`,
    [announcementId, call.userId],
  );
}
