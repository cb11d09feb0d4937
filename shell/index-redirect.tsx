import { Redirect } from 'expo-router';
import { useSession } from '@/data/session';
import { resolveLandingScreen } from './navigation';

export function IndexRedirect() {
  const { membership } = useSession();
  // The route guard knows where everybody else belongs.
  if (!membership) return null;
  const landing = resolveLandingScreen(membership.permissions);
  return <Redirect href={`/${landing?.route ?? 'jobs'}`} />;
}
