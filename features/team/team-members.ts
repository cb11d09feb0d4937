import { useQuery } from '@tanstack/react-query';
import { z } from 'zod';
import { apiDelete, apiPatch, apiPost } from '@/data/api';
import { pathId } from '@/data/api-path';
import { dataOf, supabase } from '@/data/backend';
import { touchedBy } from '@/data/reading/data-sets';
import { readAll } from '@/data/reading/read-all';
import { containing } from '@/data/reading/search-text';
import { type RecordKind, useRecord } from '@/data/reading/use-record';
import { useFileSending } from '@/data/sending/use-file-sending';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { doubtRights } from '@/data/session/rights';
import { type PropertyAddress, readAddress } from '@/features/sales/property-address';
import { translateNow } from '@/i18n';
import { MINUTE_MS, type WorkingHoursRow } from '@/rules';

/** Somebody of the business, as everybody there sees them. */
export interface TeamMember {
  id: string;
  fullName: string;
  email: string | null;
  /** The key of their role; "owner" holds every right. */
  role: string;
  roleId: string | null;
  avatarUrl: string | null;
  /** False once they have been removed; they can be put back. */
  isActive: boolean;
  joinedAt: string | null;
  workingHours: WorkingHoursRow[];
}

/** With what only the member and the managers see; it is empty for everybody else. */
export interface TeamMemberDetail extends TeamMember {
  phone: string | null;
  address: PropertyAddress | null;
  nextOfKinName: string | null;
  nextOfKinPhone: string | null;
  /** Opens the member's calendar feed, so nobody else gets it. */
  calendarFeedToken: string | null;
}

interface MemberRow {
  id: string;
  full_name: string;
  email: string | null;
  role: string | null;
  role_id: string | null;
  avatar_url: string | null;
  is_active: boolean;
  joined_at: string | null;
  working_hours: unknown;
}

const clock = z.string().nullish().catch(null);
const hours = z.object({ day: z.number(), isOpen: z.boolean(), openTime: clock, closeTime: clock });

const toMember = (row: MemberRow): TeamMember => ({
  id: row.id,
  fullName: row.full_name,
  email: row.email,
  role: row.role ?? '',
  roleId: row.role_id,
  avatarUrl: row.avatar_url,
  isActive: row.is_active,
  joinedAt: row.joined_at,
  workingHours: Array.isArray(row.working_hours)
    ? row.working_hours.flatMap((day) => hours.safeParse(day).data ?? [])
    : [],
});

/** Everybody of the business by name, those who were removed too. */
export function useTeamMembers() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['team-members', businessId],
    queryFn: () => fetchTeamMembers(businessId ?? ''),
    enabled: Boolean(businessId),
  });
}

async function fetchTeamMembers(businessId: string): Promise<TeamMember[]> {
  const members = await readAll(() =>
    supabase
      .from('team_members')
      .select('id, full_name, email, role, role_id, avatar_url, is_active, joined_at, working_hours')
      .eq('business_id', businessId)
      .order('full_name')
      .order('id'),
  );
  return members.map(toMember);
}

export const teamMemberRecord: RecordKind<TeamMemberDetail> = { key: ['team-member'], read: fetchTeamMember };

export const useTeamMember = (id: string) => useRecord(teamMemberRecord, id);

async function fetchTeamMember(businessId: string, memberId: string): Promise<TeamMemberDetail | null> {
  const data = await supabase.rpc('team_member_detail', { p_member_id: memberId }).then(dataOf);
  const [row] = data;
  // The user may belong to the other business too.
  if (row?.business_id !== businessId) return null;
  return {
    ...toMember(row),
    phone: row.phone,
    address: readAddress(row.address),
    nextOfKinName: row.next_of_kin_name,
    nextOfKinPhone: row.next_of_kin_phone,
    calendarFeedToken: row.calendar_feed_token,
  };
}

export interface BusinessRole {
  id: string;
  key: string;
  name: string;
  permissions: string[];
}

/** The business's roles, by name. */
export function useBusinessRoles() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['business-roles', businessId],
    queryFn: () => fetchBusinessRoles(businessId ?? ''),
    enabled: Boolean(businessId),
    staleTime: 5 * MINUTE_MS,
  });
}

async function fetchBusinessRoles(businessId: string): Promise<BusinessRole[]> {
  const data = await supabase
    .from('business_roles')
    .select('id, key, name, permissions')
    .eq('business_id', businessId)
    .order('name')
    .order('id')
    .then(dataOf);
  return data.map((role) => ({ ...role, permissions: role.permissions ?? [] }));
}

/** What a member's role is called; its key until the roles are known. */
export function roleNameFor(member: Pick<TeamMember, 'role'>, roles: readonly BusinessRole[] = []): string {
  if (member.role === 'owner') return translateNow('team.ownerRoleName');
  return roles.find((role) => role.key === member.role)?.name ?? member.role;
}

interface Invitation {
  fullName: string;
  email: string;
  roleId: string;
}

export function useInviteTeamMember() {
  const businessId = useSession().membership?.businessId ?? '';
  return useWrite({
    changes: 'team-member',
    write: (invitation: Invitation) => apiPost('/api/mobile/team', invitation),
    place: 'invitation',
    once: { find: ({ email }) => findByEmail(businessId, email), answer: () => null },
  });
}

async function findByEmail(businessId: string, email: string): Promise<string[]> {
  const data = await supabase
    .from('team_members')
    .select('id, email')
    .eq('business_id', businessId)
    .or(containing(email, 'email'))
    .then(dataOf);
  const isSame = (known: string | null) => known?.toLowerCase() === email.toLowerCase();
  return data.filter((member) => isSame(member.email)).map(({ id }) => id);
}

/** Removes a member from the team, or puts them back. */
export const useSetTeamMemberActive = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    // It may be the member's own.
    write: (active: boolean) => apiDelete(pathOf(memberId), { active }).finally(doubtRights),
  });

export const useChangeMemberRole = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    write: (roleId: string) => apiPatch(pathOf(memberId), { roleId }).finally(doubtRights),
  });

/** Seven rows, Sunday first. */
export const useSaveWorkingHours = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    place: `working-hours:${memberId}`,
    write: (workingHours: WorkingHoursRow[]) => apiPatch(pathOf(memberId), { workingHours }),
  });

/** What is kept of a person, always sent whole. */
export interface PersonalDetailsValues {
  fullName: string;
  phone: string | null;
  nextOfKinName: string | null;
  nextOfKinPhone: string | null;
  address: Omit<PropertyAddress, 'lat' | 'lng'> | null;
}

export const useSaveMemberDetails = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    place: `member:${memberId}`,
    write: (details: PersonalDetailsValues) => apiPatch(pathOf(memberId), { details }),
  });

/** Gives the member's calendar feed a new address; the old one ends. */
export const useRegenerateCalendarToken = (memberId: string) =>
  useWrite({
    changes: 'team-member',
    id: memberId,
    write: () => apiPost(`${pathOf(memberId)}/calendar-token`, {}),
  });

export const pathOf = (memberId: string) => `/api/mobile/team/${pathId(memberId)}`;

/** Gives the signed-in member a new picture. */
export const useUploadAvatar = (memberId: string) =>
  useFileSending({
    place: `avatar:${memberId}`,
    path: `${pathOf(memberId)}/avatar`,
    part: 'avatar',
    refresh: touchedBy('team-member', memberId),
  });
