import { Redirect } from 'expo-router';
import { useSession } from '@/data/session';
import { resolveLandingScreen } from './navigation';

export function IndexRedirect() {
  const { membership } = useSession();
  const landing = resolveLandingScreen(membership?.permissions ?? []);
  return <Redirect href={`/${landing?.route ?? 'jobs'}`} />;
}
