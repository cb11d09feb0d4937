import { useState } from 'react';
import { describeError } from '@/data/describe-error';
import { useSession } from '@/data/session';
import { countUnsent } from '@/data/session/sign-out';
import { useT } from '@/data/translation';
import { confirmDestructive } from './confirm';
import { useToast } from './toast';

interface Words {
  title: string;
  confirmLabel: string;
}

/** Does what deletes the member's data from this phone; asks first when the office has not got all of it yet. */
export function useClearingPhone(): (act: () => void | Promise<void>, words?: Words) => Promise<void> {
  const t = useT();
  return async (act, words) => {
    const count = await countUnsent();
    if (count === 0) return act();
    confirmDestructive({
      title: t('mobile.signOutUnsent.title'),
      message:
        count === 1 ? t('mobile.signOutUnsent.bodyOne') : t('mobile.signOutUnsent.bodyMany', { count }),
      cancelLabel: t('common.cancel'),
      confirmLabel: t('mobile.signOutUnsent.confirm'),
      ...words,
      onConfirm: () => void act(),
    });
  };
}

/** What the button for it needs: on a poor signal it takes some seconds to withdraw the phone. */
export function useSignOut(): { busy: boolean; onPress: () => void } {
  const { signOut } = useSession();
  const { showToast } = useToast();
  const clearing = useClearingPhone();
  const [busy, setBusy] = useState(false);

  async function leave() {
    setBusy(true);
    await signOut().catch((error) => showToast({ title: describeError(error), variant: 'error' }));
    setBusy(false);
  }

  return { busy, onPress: () => void clearing(leave) };
}
