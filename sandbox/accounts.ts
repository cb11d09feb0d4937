import { createHash, randomBytes, randomInt, scryptSync, timingSafeEqual } from 'node:crypto';
import {
  BACKUP_CODE_COUNT,
  BACKUP_CODE_LENGTH,
  backupCodeAlphabet,
  normaliseBackupCode,
} from '@/rules/web/backup-codes';
import type { Sql } from './database';
import { newTotpSecret } from './totp';

// A hash must stay cheap: a sample business has many members, and a test makes its own in milliseconds.
const HASHING = { N: 512, r: 8, p: 1 };

interface NewAccount {
  email: string;
  password: string;
}

/** Makes the accounts and gives their user ids, in the same order. */
export async function createAccounts(sql: Sql, accounts: readonly NewAccount[]): Promise<string[]> {
  const hashes = new Map(
    [...new Set(accounts.map((account) => account.password))].map((p) => [p, hashPassword(p)]),
  );
  const ids = accounts.map(() => crypto.randomUUID());
  await sql.query(
    `insert into auth.users (id, email, password_hash)
     select * from unnest($1::uuid[], $2::text[], $3::text[])`,
    [ids, accounts.map((account) => account.email), accounts.map((account) => hashes.get(account.password))],
  );
  return ids;
}

/** Gives the account a second factor, and its secret for `totpCode`. */
export async function enrolAuthenticator(sql: Sql, userId: string, name = 'Phone'): Promise<string> {
  const secret = newTotpSecret();
  await sql.query(`insert into auth.factors (user_id, friendly_name, secret) values ($1, $2, $3)`, [
    userId,
    name,
    secret,
  ]);
  return secret;
}

/** Gives the account a fresh set of backup codes in place of any earlier one. */
export async function giveBackupCodes(sql: Sql, userId: string): Promise<string[]> {
  const alphabet = backupCodeAlphabet();
  const letter = () => alphabet[randomInt(alphabet.length)];
  const codes = Array.from({ length: BACKUP_CODE_COUNT }, () =>
    Array.from({ length: BACKUP_CODE_LENGTH }, letter).join(''),
  );
  await sql.query(`delete from auth.backup_codes where user_id = $1`, [userId]);
  await sql.query(`insert into auth.backup_codes (user_id, code_hash) select $1, unnest($2::text[])`, [
    userId,
    codes.map(hashBackupCode),
  ]);
  return codes;
}

/** Uses the code up and takes the account's authenticators away; false when it is no unused code. */
export async function spendBackupCode(sql: Sql, userId: string, typed: string): Promise<boolean> {
  const used = await sql.query(
    `update auth.backup_codes set used_at = now()
     where user_id = $1 and code_hash = $2 and used_at is null returning code_hash`,
    [userId, hashBackupCode(typed)],
  );
  if (used.length === 0) return false;
  await sql.query(`delete from auth.factors where user_id = $1`, [userId]);
  return true;
}

const hashBackupCode = (code: string): string =>
  createHash('sha256').update(normaliseBackupCode(code)).digest('hex');

function hashPassword(password: string): string {
  const salt = randomBytes(16);
  return `${salt.toString('base64url')}.${scryptSync(password, salt, 32, HASHING).toString('base64url')}`;
}

export function isPassword(hash: string, password: string): boolean {
  const [salt = '', key = ''] = hash.split('.');
  const tried = scryptSync(password, Buffer.from(salt, 'base64url'), 32, HASHING);
  return timingSafeEqual(tried, Buffer.from(key, 'base64url'));
}
