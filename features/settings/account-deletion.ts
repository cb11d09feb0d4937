import { useQuery } from '@tanstack/react-query';
import { apiGet, apiPost } from '@/data/api';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';
import { isUserGone } from '@/data/session/find-member';

export interface DeletionOverview {
  isOwner: boolean;
  /** When everything of the business will be deleted; null while that is not planned. */
  purgeAfter: string | null;
  /** Who may take the business over. */
  transferCandidates: { id: string; full_name: string; email: string }[];
  businessName: string;
}

/** `confirmName` is the business's name as the member typed it. */
export type DeletionRequest =
  | { action: 'delete-me' }
  | { action: 'delete-me'; ownerChoice: 'transfer'; successorId: string }
  | { action: 'delete-me'; ownerChoice: 'delete-business'; confirmName: string }
  | { action: 'delete-business'; confirmName: string }
  | { action: 'cancel-business' };

const PATH = '/api/mobile/account/deletion';

export function useDeletionOverview() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['account-deletion', businessId],
    queryFn: () => apiGet<DeletionOverview>(PATH),
    enabled: Boolean(businessId),
    staleTime: 0,
  });
}

/** Deletes the account or the business, or stops that. A member whose account is gone is signed out. */
export function useAccountDeletion() {
  const { signOut } = useSession();
  return useWrite({
    changes: 'account-deletion',
    write: async (request: DeletionRequest) => {
      const { outcome } = await apiPost<{ outcome: string }>(PATH, request).catch(async (error) => {
        if (request.action === 'delete-me' && (await isUserGone())) return { outcome: 'account-deleted' };
        throw error;
      });
      if (isAccountGone(request, outcome)) await signOut();
      return { request, outcome };
    },
  });
}

/** An owner who deletes the business too keeps their account as long as that can be stopped. */
export const isAccountGone = ({ action }: DeletionRequest, outcome: string): boolean =>
  action === 'delete-me' && outcome !== 'business-scheduled';
