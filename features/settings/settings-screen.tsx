import { Stack, useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useUnsentCount } from '@/data/sending/unsent';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { Button, Card, NavRow, type Palette, Screen, spacing, type, usePalette, useSignOut } from '@/ui';
import { LocationCard } from './location-card';
import { useMyProfile, useMyRoleName } from './my-profile';

/** What members set for themselves, and where they sign out: it opens and works without a signal. */
export function SettingsScreen() {
  const palette = usePalette();
  const t = useT();
  const signOut = useSignOut();
  return (
    <Screen palette={palette} scroll>
      <Stack.Screen options={{ headerShown: true, title: t('settings.title') }} />
      <You palette={palette} />
      <Links palette={palette} />
      <Sending palette={palette} />
      <LocationCard palette={palette} />
      <Button variant="danger" palette={palette} label={t('mobile.noAccess.signOut')} {...signOut} />
      <DangerZone palette={palette} />
    </Screen>
  );
}

function You({ palette }: { palette: Palette }) {
  const t = useT();
  const { membership } = useSession();
  const profile = useMyProfile().data;
  const about = [profile?.email, useMyRoleName()].filter(Boolean).join(' · ');
  return (
    <Card palette={palette} title={t('mobile.settings.you')}>
      <View style={{ gap: 2 }}>
        <Text style={[type.title, { color: palette.foreground }]}>
          {profile?.fullName ?? membership?.fullName}
        </Text>
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{about}</Text>
      </View>
    </Card>
  );
}

function Links({ palette }: { palette: Palette }) {
  const t = useT();
  const router = useRouter();
  const manages = useMay('business:manage');
  const seesPayments = useMay(['business:manage', 'invoices:read']);
  return (
    <Card palette={palette} rows>
      <NavRow
        palette={palette}
        icon="person-outline"
        label={t('team.detail.personalDetails')}
        detail={t('mobile.settings.personalHint')}
        onPress={() => router.navigate('/settings/profile')}
      />
      <NavRow
        palette={palette}
        icon="notifications-outline"
        label={t('settings.notifications.title')}
        detail={t(manages ? 'mobile.settings.notificationsHint' : 'mobile.settings.permissionsHint')}
        onPress={() => router.navigate('/settings/notifications')}
      />
      <NavRow
        palette={palette}
        icon="color-palette-outline"
        label={t('settings.tabs.appearance')}
        detail={t('mobile.settings.appearanceHint')}
        last={!seesPayments}
        onPress={() => router.navigate('/settings/appearance')}
      />
      {seesPayments && (
        <NavRow
          palette={palette}
          icon="card-outline"
          label={t('settings.tabs.payments')}
          detail={t('mobile.settings.paymentsHint')}
          last
          onPress={() => router.navigate('/settings/payments')}
        />
      )}
    </Card>
  );
}

function Sending({ palette }: { palette: Palette }) {
  const t = useT();
  const router = useRouter();
  const { waiting, stopped } = useUnsentCount();
  const left = [
    waiting > 0 && t('mobile.settings.waitingCount', { count: waiting }),
    stopped > 0 && t('mobile.settings.needsYouCount', { count: stopped }),
  ].filter(Boolean);
  return (
    <Card palette={palette} title={t('campaigns.status.sending')} rows>
      <NavRow
        palette={palette}
        icon="cloud-upload-outline"
        label={t('mobile.settings.waitingToSend')}
        detail={left.join(' · ') || t('mobile.settings.allSent')}
        last
        onPress={() => router.navigate('/waiting')}
      />
    </Card>
  );
}

function DangerZone({ palette }: { palette: Palette }) {
  const t = useT();
  const router = useRouter();
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <Card
      palette={palette}
      title={t('vehicles.dangerZone.title')}
      style={{ marginTop: spacing.lg, borderWidth: 1, borderColor: palette.destructive }}
    >
      <Text style={quiet}>{t('mobile.settings.dangerBody')}</Text>
      <Text style={quiet}>{t('mobile.settings.exportFirst')}</Text>
      <Button
        variant="danger"
        palette={palette}
        label={t('mobile.deleteAccount.title')}
        onPress={() => router.navigate('/settings/delete')}
      />
    </Card>
  );
}
