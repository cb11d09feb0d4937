import { type Href, usePathname } from 'expo-router';
import { useEffect, useEffectEvent } from 'react';
import { findLeftShot } from '@/data/sending/left-shots';
import { useSession } from '@/data/session';
import { watchAppState } from '@/platform/app-state';
import { useOpenWhenReady } from './open-when-ready';

/** The system had ended the app while the camera was in front: leads back to the page that waits for the photo. */
export function useLeftShot(): void {
  const userId = useSession().session?.user.id;
  const here = usePathname();
  const openWhenReady = useOpenWhenReady();
  const goBack = useEffectEvent((page: string | null) => {
    // The router itself has named it so.
    if (page && page !== here) openWhenReady(page as Href);
  });
  useEffect(() => {
    if (!userId) return;
    const look = () => void findLeftShot(userId).then(goBack);
    look();
    return watchAppState((active) => active && look());
  }, [userId]);
}
