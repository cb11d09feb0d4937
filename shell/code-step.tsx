import { useState } from 'react';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { Button, ErrorText, Field, type Palette, useSignOut } from '@/ui';
import type { Attempt } from './attempt';
import { checkAuthenticatorCode, checkBackupCode } from './sign-in';

interface CodeStepProps {
  palette: Palette;
  attempt: Attempt;
}

/** The second factor: the authenticator app's code, or a backup code when that app is lost. */
export function CodeStep({ palette, attempt }: CodeStepProps) {
  const t = useT();
  const { refresh } = useSession();
  const signOut = useSignOut();
  const [code, setCode] = useState('');
  const [backup, setBackup] = useState(false);
  const canSubmit = code.trim() !== '' && !attempt.busy;

  const submit = () =>
    attempt.run(async () => {
      const refusal = await (backup ? checkBackupCode : checkAuthenticatorCode)(code);
      await refresh();
      return refusal;
    });

  function switchMode() {
    setBackup(!backup);
    setCode('');
    attempt.clearMessage();
  }

  function leave() {
    attempt.clearMessage();
    signOut.onPress();
  }

  return (
    <>
      <Field
        // Phones keep the keyboard of a field's first moment.
        key={backup ? 'backup' : 'app'}
        palette={palette}
        label={t(backup ? 'mobile.signIn.backupCode' : 'mobile.signIn.authCode')}
        placeholder={backup ? t('mobile.signIn.backupPlaceholder') : '123456'}
        hint={t(backup ? 'mobile.signIn.backupHint' : 'mobile.signIn.authHint')}
        inputMode={backup ? 'text' : 'numeric'}
        autoCapitalize={backup ? 'characters' : 'none'}
        autoComplete="one-time-code"
        autoCorrect={false}
        autoFocus
        enterKeyHint="go"
        value={code}
        onChangeText={setCode}
        onSubmitEditing={() => canSubmit && submit()}
      />
      <ErrorText palette={palette} message={attempt.message} />
      <Button
        palette={palette}
        label={t(backup ? 'mobile.signIn.useBackup' : 'mobile.signIn.continue')}
        busy={attempt.busy}
        disabled={!canSubmit}
        onPress={submit}
      />
      <Button
        variant="quiet"
        palette={palette}
        label={t(backup ? 'mobile.signIn.backToApp' : 'mobile.signIn.lostPhone')}
        disabled={attempt.busy}
        onPress={switchMode}
      />
      <Button
        variant="quiet"
        palette={palette}
        label={t('mobile.noAccess.signOut')}
        busy={signOut.busy}
        disabled={attempt.busy}
        onPress={leave}
      />
    </>
  );
}
