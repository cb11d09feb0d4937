import { createAccounts, giveBackupCodes } from '../accounts';
import type { Database, Sql } from '../database';
import type { Storage } from '../storage';
import { makeCalendar } from './calendar';
import { EMRE, HOLTMARK_ZONE, JUTTA, makeHoltmark } from './holtmark';
import { loadLarkmoor } from './larkmoor';
import { emailOf, MEMBERS, type MemberKey } from './larkmoor/team';
import { CONSTANCE, loadMillbrook, RAFFERTY } from './millbrook';
import { store, type UserIds } from './store';

export interface SignIn {
  role: string;
  email: string;
  password: string;
  /** What else it takes to get in. */
  note?: string;
}

export const PASSWORD = 'warm-homes';

/** The sign-ins as the commands print them. */
export function signInTable(signIns: SignIn[]): string {
  return signIns
    .map(({ role, email, password, note = '' }) =>
      `  ${role.padEnd(26)}${email.padEnd(34)}${password}  ${note}`.trimEnd(),
    )
    .join('\n');
}

/** Stays the same, so that an authenticator app needs to learn it only once. */
export const AUTHENTICATOR_KEY = 'LARKMOORHEATINGANDPLUMBINGSAMPLE';

const LARKMOOR_ROLES: Partial<Record<MemberKey, string>> = {
  helen: 'Owner',
  joanne: 'Office manager (code)',
  sam: 'Office',
  tom: 'Lead technician',
  jamie: 'Apprentice: jobs only',
  derek: 'Yard: no screens',
};

const NEIGHBOURS = [
  { role: 'German firm, owner', ...JUTTA },
  { role: 'German firm, technician', ...EMRE },
  { role: '5,000 jobs, owner', ...CONSTANCE },
  { role: '5,000 jobs, technician', ...RAFFERTY },
];

/**
 * Fills an empty sandbox with businesses to look around in, and tells who can sign in. They are made anew
 * around the present day, and on the same day always alike.
 */
export async function loadSample(db: Database, storage: Storage): Promise<{ signIns: SignIn[] }> {
  const signIns: SignIn[] = [
    ...MEMBERS.map((key) => ({ role: LARKMOOR_ROLES[key] ?? 'Technician', email: emailOf(key) })),
    ...NEIGHBOURS,
  ].map(({ role, email }) => ({ role, email, password: PASSWORD }));

  await db.transaction(async (sql) => {
    const ids = await createAccounts(sql, signIns);
    const users: UserIds = Object.fromEntries(signIns.map(({ email }, place) => [email, ids[place]]));
    await loadLarkmoor(sql, storage, users);
    await store(sql, makeHoltmark(makeCalendar(HOLTMARK_ZONE), users));
    await loadMillbrook(sql, users);

    const guarded = signIns.find(({ email }) => email === emailOf('joanne'));
    if (guarded) guarded.note = await addSecondFactor(sql, users[guarded.email]);
  });
  return { signIns };
}

async function addSecondFactor(sql: Sql, userId = ''): Promise<string> {
  await sql.query(`insert into auth.factors (user_id, friendly_name, secret) values ($1, 'Phone', $2)`, [
    userId,
    AUTHENTICATOR_KEY,
  ]);
  const codes = await giveBackupCodes(sql, userId);
  return `Authenticator key ${AUTHENTICATOR_KEY}, or once each: ${codes.slice(0, 3).join(', ')}`;
}
