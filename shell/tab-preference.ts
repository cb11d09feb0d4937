import { useQuery, useQueryClient } from '@tanstack/react-query';
import { supabase } from '@/data/backend';
import { keyedError } from '@/data/keyed-error';
import { useSession } from '@/data/session';
import { mobileTabsSchema } from '@/rules';

const MOBILE_TABS = 'mobile-tabs';

/** The member's own tab bar, kept with the service so that it follows them from phone to phone. */
export function useTabPreference() {
  const { session, membership } = useSession();
  const queryClient = useQueryClient();
  const userId = session?.user.id;
  const businessId = membership?.businessId;
  const queryKey = [MOBILE_TABS, userId, businessId] as const;

  const { data: chosen = null } = useQuery({
    queryKey,
    queryFn: async (): Promise<string[] | null> => {
      const { data, error } = await supabase
        .from('team_members')
        .select('mobile_tabs')
        .eq('user_id', userId ?? '')
        .eq('business_id', businessId ?? '')
        .maybeSingle();
      if (error) {
        console.warn('[tabs] could not read the saved tab bar', error);
        throw error;
      }
      return mobileTabsSchema.safeParse(data?.mobile_tabs).data?.tabs ?? null;
    },
    enabled: Boolean(userId && businessId),
  });

  /** Changes the bar at once, then stores it, null for the default one; puts it back when that fails. */
  async function save(tabs: string[] | null): Promise<void> {
    if (!userId || !businessId) throw keyedError('mobile.notReady.yet', 'Not ready yet');
    await queryClient.cancelQueries({ queryKey });
    const before = queryClient.getQueryData(queryKey) ?? null;
    queryClient.setQueryData(queryKey, tabs);
    const { error } = await supabase
      .from('team_members')
      .update({ mobile_tabs: tabs && { tabs } })
      .eq('user_id', userId)
      .eq('business_id', businessId);
    if (!error) return;
    console.warn('[tabs] could not save the tab bar', error);
    queryClient.setQueryData(queryKey, before);
    void queryClient.invalidateQueries({ queryKey: [MOBILE_TABS] });
    throw error;
  }

  return { chosen, save };
}
