import { Stack } from 'expo-router';
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { type DeviceRegistration, registerThisDevice } from '@/data/push-device';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import type { MessageKey } from '@/i18n';
import { watchAppState } from '@/platform/app-state';
import { type NotificationPermission, notificationPermission } from '@/platform/notifications';
import {
  Badge,
  type BadgeTone,
  Button,
  Card,
  describeError,
  ErrorText,
  Loading,
  type Palette,
  Screen,
  spacing,
  type,
  usePalette,
} from '@/ui';
import { BusinessAlerts } from './business-alerts';
import { usePhoneSettings } from './use-phone-settings';

/** Whether this phone tells its member the news, and what the business is told about. */
export function NotificationSettingsScreen() {
  const palette = usePalette();
  const t = useT();
  const manages = useMay('business:manage');
  return (
    <Screen palette={palette} scroll>
      <Stack.Screen options={{ headerShown: true, title: t('settings.notifications.title') }} />
      <ThisPhone palette={palette} />
      <WhatYouGet palette={palette} />
      {manages && <BusinessAlerts palette={palette} />}
    </Screen>
  );
}

interface PhoneState {
  permission: NotificationPermission;
  status?: DeviceRegistration['status'];
  /** Why the phone gets no news though it would be allowed to. */
  problem: string | null;
}

async function register(promptIfNeeded: boolean, t: (key: MessageKey) => string): Promise<PhoneState> {
  try {
    const answer = await registerThisDevice({ promptIfNeeded });
    const problem =
      answer.status === 'unsupported' ? (answer.reasonKey ? t(answer.reasonKey) : answer.reason) : null;
    return { permission: await notificationPermission(), status: answer.status, problem };
  } catch (error) {
    return { permission: await notificationPermission(), problem: describeError(error) };
  }
}

const LOOKS = {
  on: { badge: 'settings.inbound.on', tone: 'success', body: 'mobile.notifications.registeredBody' },
  notRegistered: {
    badge: 'mobile.notifications.notRegistered',
    tone: 'warning',
    body: 'mobile.notifications.allowedNotRegistered',
  },
  off: { badge: 'reports.schedules.off', tone: 'neutral', body: 'mobile.notifications.notAllowedBody' },
} satisfies Record<string, { badge: MessageKey; tone: BadgeTone; body: MessageKey }>;

function ThisPhone({ palette }: { palette: Palette }) {
  const t = useT();
  const openSettings = usePhoneSettings();
  const [phone, setPhone] = useState<PhoneState>();
  const [busy, setBusy] = useState(false);

  useEffect(() => {
    const look = () => void register(false, t).then(setPhone);
    look();
    // The member may have allowed it in the phone's settings.
    return watchAppState((active) => active && look());
  }, [t]);

  async function turnOn() {
    setBusy(true);
    setPhone(await register(true, t));
    setBusy(false);
  }

  if (!phone) {
    return (
      <Card palette={palette} title={t('mobile.notifications.thisPhone')}>
        <Loading palette={palette} />
      </Card>
    );
  }
  const { permission, status, problem } = phone;
  const isOn = permission.granted && status === 'registered';
  const look = LOOKS[isOn ? 'on' : permission.granted ? 'notRegistered' : 'off'];
  const canTurnOn = permission.granted || permission.canAsk;
  return (
    <Card
      palette={palette}
      title={t('mobile.notifications.thisPhone')}
      action={<Badge palette={palette} label={t(look.badge)} tone={look.tone} />}
    >
      <Text style={[type.body, { color: palette.foreground }]}>{t(look.body)}</Text>
      <ErrorText palette={palette} message={problem} />
      {!isOn && canTurnOn && (
        <Button
          palette={palette}
          label={t(permission.granted ? 'mobile.noAccess.tryAgain' : 'mobile.notifications.turnOn')}
          busy={busy}
          onPress={() => void turnOn()}
        />
      )}
      {!isOn && !canTurnOn && status !== 'unsupported' && (
        <>
          <Text style={[type.caption, { color: palette.mutedForeground }]}>
            {t('mobile.notifications.blocked')}
          </Text>
          <Button
            variant="quiet"
            palette={palette}
            label={t('mobile.notifications.openSettings')}
            onPress={openSettings}
          />
        </>
      )}
    </Card>
  );
}

const NEWS = [
  'mobile.notifications.aboutWork',
  'mobile.notifications.aboutMessages',
  'mobile.notifications.aboutEstimates',
] satisfies MessageKey[];

function WhatYouGet({ palette }: { palette: Palette }) {
  const t = useT();
  return (
    <Card palette={palette} title={t('mobile.notifications.whatYouGet')}>
      {NEWS.map((key) => (
        <View key={key} style={{ flexDirection: 'row', gap: spacing.sm }}>
          <Text aria-hidden style={[type.body, { color: palette.mutedForeground }]}>
            •
          </Text>
          <Text style={[type.body, { flex: 1, color: palette.foreground }]}>{t(key)}</Text>
        </View>
      ))}
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.notifications.sameAsWeb')}
      </Text>
    </Card>
  );
}
