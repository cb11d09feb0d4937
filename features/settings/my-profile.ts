import { useQuery, useQueryClient } from '@tanstack/react-query';
import { dataOf, supabase } from '@/data/backend';
import type { Database } from '@/data/database.types';
import { keyedError } from '@/data/keyed-error';
import { showSaved } from '@/data/reading/show-saved';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import type { LocationConsent } from '@/features/planning/location-consent';
import { type PropertyAddress, readAddress } from '@/features/sales/property-address';
import type { PersonalDetailsValues } from '@/features/team/team-members';

/** The signed-in member's own record in the business. */
export interface MyProfile {
  teamMemberId: string;
  fullName: string;
  email: string | null;
  phone: string | null;
  nextOfKinName: string | null;
  nextOfKinPhone: string | null;
  address: PropertyAddress | null;
  shareLocationEnabled: boolean;
}

/** Null for a user whom the business's team does not list. */
export function useMyProfile() {
  const { session, membership } = useSession();
  const userId = session?.user.id;
  const businessId = membership?.businessId;
  return useQuery({
    queryKey: ['my-profile', userId, businessId],
    queryFn: () => fetchMyProfile(businessId ?? ''),
    enabled: Boolean(userId && businessId),
  });
}

/** What the signed-in member's role is called. An owner's has no name of the business's own. */
export function useMyRoleName(): string | null | undefined {
  const t = useT();
  const { membership } = useSession();
  return membership?.role === 'owner' ? t('team.ownerRoleName') : membership?.roleName;
}

async function fetchMyProfile(businessId: string): Promise<MyProfile | null> {
  const data = await supabase.rpc('my_team_member_detail', { p_business_id: businessId }).then(dataOf);
  const [row] = data;
  if (!row) return null;
  return {
    teamMemberId: row.id,
    fullName: row.full_name,
    email: row.email,
    phone: row.phone,
    nextOfKinName: row.next_of_kin_name,
    nextOfKinPhone: row.next_of_kin_phone,
    address: readAddress(row.address),
    shareLocationEnabled: row.share_location_enabled,
  };
}

function useUpdateOwnRow() {
  const { session, membership } = useSession();
  return async (columns: Database['public']['Tables']['team_members']['Update']) => {
    const data = await supabase
      .from('team_members')
      .update(columns)
      .match({ user_id: session?.user.id ?? '', business_id: membership?.businessId ?? '' })
      .select('id')
      .then(dataOf);
    if (data.length === 0) {
      throw keyedError('mobile.profile.noRecord', 'No team member record for this account.');
    }
  };
}

/** Saves the member's own details; their name is not theirs to change. */
export function useUpdateProfile() {
  const client = useQueryClient();
  const update = useUpdateOwnRow();
  const id = useSession().membership?.teamMemberId;
  return useWrite({
    changes: 'team-member',
    id,
    place: 'profile',
    write: async ({ fullName: _, ...details }: PersonalDetailsValues) => {
      await update({
        phone: details.phone,
        next_of_kin_name: details.nextOfKinName,
        next_of_kin_phone: details.nextOfKinPhone,
        address: details.address,
      });
      await showSaved<MyProfile | null>(
        client,
        ['my-profile'],
        (profile) => profile && { ...profile, ...details },
      );
    },
  });
}

/** Lets the business see where the member is while they work, or no longer. */
export function useUpdateShareLocation() {
  const client = useQueryClient();
  const update = useUpdateOwnRow();
  return useWrite({
    changes: 'location-sharing',
    write: async (shareLocationEnabled: boolean) => {
      await update({ share_location_enabled: shareLocationEnabled });
      const sharing = { shareLocationEnabled };
      // The phone stops telling where it is as soon as the consent says so, not when that is read next.
      await showSaved<LocationConsent>(client, ['location-consent'], (shown) => ({ ...shown, ...sharing }));
      await showSaved<MyProfile | null>(client, ['my-profile'], (shown) => shown && { ...shown, ...sharing });
    },
  });
}
