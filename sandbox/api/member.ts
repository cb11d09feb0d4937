import { message } from '@/i18n';
import { ALL_PERMISSIONS } from '@/rules/permissions';
import type { Sql } from '../database';
import { Refusal } from './refusal';

/** The caller as a member of one business: the first that they joined, as in the app. */
export interface Member {
  id: string;
  businessId: string;
  name: string;
  permissions: readonly string[];
}

interface MemberRow {
  id: string;
  business_id: string;
  full_name: string;
  role: string | null;
  permissions: string[] | null;
  status: string;
}

export async function findMember({ db, userId }: { db: Sql; userId: string }): Promise<Member> {
  const [row] = await db.query<MemberRow>(
    `select m.id, m.business_id, m.full_name, m.role, r.permissions, b.status
     from team_members m
     join businesses b on b.id = m.business_id
     left join business_roles r
       on r.id = m.role_id or (m.role_id is null and r.business_id = m.business_id and r.key = m.role)
     where m.user_id = $1 and m.is_active
     order by m.joined_at, m.id limit 1`,
    [userId],
  );
  if (!row) throw new Refusal(403, message('errors.mobileApi.notATeamMember'));
  if (row.status === 'suspended') throw new Refusal(403, 'This business account has been suspended');
  return {
    id: row.id,
    businessId: row.business_id,
    name: row.full_name,
    permissions: row.role === 'owner' ? ALL_PERMISSIONS : (row.permissions ?? []),
  };
}
