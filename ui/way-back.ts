import { type Href, useRouter } from 'expo-router';

/** Leaves the screen for the one before it, or for the given one when a link has opened the app right here. */
export function useWayBack(otherwise: Href): () => void {
  const router = useRouter();
  return () => (router.canGoBack() ? router.back() : router.replace(otherwise));
}
