import { useSession } from '@/data/session';
import { countUnsent } from '@/data/sign-out';
import { useT } from '@/data/translation';
import { confirmDestructive } from './confirm';

/** Signs out; asks first when that would delete something that the office has not got yet. */
export function useSignOut(): () => Promise<void> {
  const { signOut } = useSession();
  const t = useT();
  return async () => {
    const count = await countUnsent();
    if (count === 0) return signOut();
    confirmDestructive({
      title: t('mobile.signOutUnsent.title'),
      message:
        count === 1 ? t('mobile.signOutUnsent.bodyOne') : t('mobile.signOutUnsent.bodyMany', { count }),
      cancelLabel: t('common.cancel'),
      confirmLabel: t('mobile.signOutUnsent.confirm'),
      onConfirm: () => void signOut(),
    });
  };
}
