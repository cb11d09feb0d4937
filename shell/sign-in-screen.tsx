import { useState } from 'react';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { usePalette } from '@/ui';
import { useAttempt } from './attempt';
import { CodeStep } from './code-step';
import { EntryPage } from './entry-page';
import { PasswordStep } from './password-step';

/** Lets a member in. It never leaves by itself: the route guard moves on as soon as the session is good. */
export function SignInScreen() {
  const palette = usePalette();
  const t = useT();
  const { session, mfaPending } = useSession();
  // Both stay while the steps change, so that a session which ends at its code says why.
  const attempt = useAttempt(t('mobile.errors.unreachable'));
  const [email, setEmail] = useState('');

  return (
    <EntryPage palette={palette} title={t('mobile.signIn.title')}>
      {session && mfaPending ? (
        <CodeStep palette={palette} attempt={attempt} />
      ) : (
        <PasswordStep palette={palette} attempt={attempt} email={email} onEmail={setEmail} />
      )}
    </EntryPage>
  );
}
