import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { Text, type TextInputInstance } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import {
  Button,
  ErrorText,
  Field,
  type Palette,
  spacing,
  Touch,
  textIsLarge,
  tintOn,
  touch,
  type,
} from '@/ui';
import type { Attempt } from './attempt';
import { EmailField } from './email-field';
import { checkPassword } from './sign-in';

interface PasswordStepProps {
  palette: Palette;
  attempt: Attempt;
  email: string;
  onEmail: (email: string) => void;
}

export function PasswordStep({ palette, attempt, email, onEmail }: PasswordStepProps) {
  const t = useT();
  const { refresh } = useSession();
  const [password, setPassword] = useState('');
  const passwordInput = useRef<TextInputInstance>(null);
  const canSubmit = email.trim() !== '' && password !== '' && !attempt.busy;

  const submit = () =>
    attempt.run(async () => {
      const refusal = await checkPassword(email, password);
      // Also finds out whether the account asks for a second factor.
      if (!refusal) await refresh();
      return refusal;
    });

  return (
    <>
      <EmailField
        palette={palette}
        value={email}
        onChangeText={onEmail}
        enterKeyHint="next"
        submitBehavior="submit"
        onSubmitEditing={() => passwordInput.current?.focus()}
      />
      <Field
        ref={passwordInput}
        palette={palette}
        label={t('settings.inbound.password')}
        labelAccessory={<ForgotLink palette={palette} />}
        placeholder="••••••••"
        secureTextEntry
        autoComplete="current-password"
        autoCapitalize="none"
        autoCorrect={false}
        enterKeyHint="go"
        value={password}
        onChangeText={setPassword}
        onSubmitEditing={() => canSubmit && submit()}
      />
      <ErrorText palette={palette} message={attempt.message} />
      <Button
        palette={palette}
        label={t('mobile.signIn.signIn')}
        busy={attempt.busy}
        disabled={!canSubmit}
        onPress={submit}
      />
    </>
  );
}

function ForgotLink({ palette }: { palette: Palette }) {
  const t = useT();
  const router = useRouter();
  return (
    <Touch
      role="link"
      onPress={() => router.navigate('/forgot-password')}
      // As high as a finger needs, without moving the fields apart. Large letters put it on a line of its own.
      style={{
        minHeight: touch.min,
        justifyContent: 'center',
        marginVertical: textIsLarge() ? 0 : -spacing.lg,
      }}
    >
      {({ pressed }) => (
        <Text style={[type.label, { color: tintOn(palette, palette.primary), opacity: pressed ? 0.6 : 1 }]}>
          {t('mobile.signIn.forgot')}
        </Text>
      )}
    </Touch>
  );
}
