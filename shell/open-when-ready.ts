import { type Href, useRouter, useSegments } from 'expo-router';
import { useEffect, useState } from 'react';
import { useSession } from '@/data/session';
import { redirectFor } from './guard-rules';

/** Opens a page as soon as somebody is signed in who may see it. */
export function useOpenWhenReady(): (page: Href) => void {
  const router = useRouter();
  const session = useSession();
  const [segment] = useSegments();
  const [pending, setPending] = useState<Href | null>(null);

  // On the way to the first screen a redirect would take the place of whatever is opened.
  const isReady = session.membership !== null && segment !== undefined && !redirectFor(session, segment);
  useEffect(() => {
    if (!pending || !isReady) return;
    setPending(null);
    try {
      router.navigate(pending);
    } catch (error) {
      console.warn('[start] could not open the page', error);
    }
  }, [pending, isReady, router]);
  return setPending;
}
