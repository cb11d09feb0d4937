import { useState } from 'react';
import { Text } from 'react-native';
import { supabase } from '@/data/backend';
import { WEB_ORIGIN } from '@/data/config';
import { useT } from '@/data/translation';
import { Button, ErrorText, type Palette, type, usePalette, useWayBack } from '@/ui';
import { answered, useAttempt } from './attempt';
import { EmailField } from './email-field';
import { EntryPage } from './entry-page';

/** The new password is chosen on the web app, which the e-mail's link opens. */
const RETURN_ADDRESS = `${WEB_ORIGIN}/auth/callback?next=${encodeURIComponent('/set-password')}`;

export function ForgotPasswordScreen() {
  const palette = usePalette();
  const t = useT();
  const goBack = useWayBack('/sign-in');
  const { busy, message, run } = useAttempt(t('mobile.forgotPassword.unreachable'));
  const [email, setEmail] = useState('');
  const [sent, setSent] = useState(false);
  const canSubmit = email.trim() !== '' && !busy;

  const submit = () =>
    run(async () => {
      answered(await supabase.auth.resetPasswordForEmail(email.trim(), { redirectTo: RETURN_ADDRESS }));
      // Whatever else the service says, nobody may learn here who has an account.
      setSent(true);
      return null;
    });

  if (sent) {
    return (
      <EntryPage palette={palette} title={t('mobile.forgotPassword.checkEmail')}>
        <Explanation palette={palette}>{t('mobile.forgotPassword.sent')}</Explanation>
        <Button palette={palette} label={t('mobile.forgotPassword.backToSignIn')} onPress={goBack} />
      </EntryPage>
    );
  }
  return (
    <EntryPage palette={palette} title={t('mobile.forgotPassword.title')}>
      <Explanation palette={palette}>{t('mobile.forgotPassword.hint')}</Explanation>
      <EmailField
        palette={palette}
        value={email}
        onChangeText={setEmail}
        enterKeyHint="send"
        onSubmitEditing={() => canSubmit && submit()}
      />
      <ErrorText palette={palette} message={message} />
      <Button
        palette={palette}
        label={t('mobile.forgotPassword.send')}
        busy={busy}
        disabled={!canSubmit}
        onPress={submit}
      />
      <Button
        variant="quiet"
        palette={palette}
        label={t('mobile.forgotPassword.backToSignIn')}
        disabled={busy}
        onPress={goBack}
      />
    </EntryPage>
  );
}

function Explanation({ palette, children }: { palette: Palette; children: string }) {
  return <Text style={[type.body, { color: palette.foreground, textAlign: 'center' }]}>{children}</Text>;
}
