import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  type LocationConsent,
  useLocationConsent,
  useSetLocationConsent,
} from '@/features/planning/location-consent';
import { bufferedCount } from '@/features/planning/ping-buffer';
import { stopTracking } from '@/features/planning/tracking';
import { hasTrackingPermission, requestTrackingPermission } from '@/features/planning/tracking-permission';
import { watchAppState } from '@/platform/app-state';
import {
  Card,
  describeError,
  ErrorText,
  type Palette,
  ReadSection,
  SwitchRow,
  spacing,
  Touch,
  tintOn,
  touch,
  type,
} from '@/ui';
import { useMyProfile, useUpdateShareLocation } from './my-profile';
import { usePhoneSettings } from './use-phone-settings';

/** Whether the business sees where the member is, and whether it goes on while the app is closed. */
export function LocationCard({ palette }: { palette: Palette }) {
  const t = useT();
  const profile = useMyProfile();
  const sharing = useUpdateShareLocation();
  return (
    <Card palette={palette} title={t('jobs.location.title')}>
      <ReadSection palette={palette} read={profile}>
        {(own) => {
          const isShared = own?.shareLocationEnabled ?? false;
          return (
            <>
              <SwitchRow
                palette={palette}
                label={t('mobile.settings.shareLocation')}
                hint={t('mobile.settings.shareLocationHint')}
                value={isShared}
                disabled={sharing.isPending}
                onChange={(on) => {
                  if (!on) void stopTracking();
                  sharing.mutate(on);
                }}
              />
              <ErrorText palette={palette} message={sharing.error && describeError(sharing.error)} />
              <BackgroundLocation palette={palette} shareLocationEnabled={isShared} />
            </>
          );
        }}
      </ReadSection>
    </Card>
  );
}

interface BackgroundLocationProps {
  palette: Palette;
  shareLocationEnabled: boolean;
}

function BackgroundLocation({ palette, shareLocationEnabled }: BackgroundLocationProps) {
  const consent = useLocationConsent();
  return (
    <ReadSection palette={palette} read={consent}>
      {(given) => (
        <ConsentSwitch palette={palette} consent={given} shareLocationEnabled={shareLocationEnabled} />
      )}
    </ReadSection>
  );
}

function ConsentSwitch({
  palette,
  consent,
  shareLocationEnabled,
}: BackgroundLocationProps & { consent: LocationConsent }) {
  const t = useT();
  const answer = useSetLocationConsent();
  const [isAsking, setAsking] = useState(false);
  const [isRefused, setRefused] = useState(false);
  const quiet = [type.caption, { color: palette.mutedForeground }];

  async function change(on: boolean) {
    setRefused(false);
    setAsking(true);
    const isReady = on ? (await requestTrackingPermission()) === 'granted' : true;
    if (!on) await stopTracking();
    setAsking(false);
    if (isReady) answer.mutate(on);
    else setRefused(true);
  }

  return (
    <View style={{ gap: spacing.sm }}>
      <SwitchRow
        palette={palette}
        label={t('mobile.backgroundLocation.title')}
        spoken={t('mobile.backgroundLocation.switchA11y')}
        value={consent.upToDate}
        disabled={!shareLocationEnabled || isAsking || answer.isPending}
        onChange={(on) => void change(on)}
      />
      <Text style={quiet}>{t('mobile.backgroundLocation.body')}</Text>
      {!shareLocationEnabled && <Text style={quiet}>{t('mobile.backgroundLocation.needsForeground')}</Text>}
      {consent.granted && !consent.upToDate && (
        <Text style={quiet}>{t('mobile.backgroundLocation.stale')}</Text>
      )}
      {isRefused && <Text style={quiet}>{t('mobile.backgroundLocation.refused')}</Text>}
      <PhoneState key={String(consent.upToDate)} palette={palette} isOn={consent.upToDate} />
      <ErrorText palette={palette} message={answer.error && describeError(answer.error)} />
    </View>
  );
}

/** What the phone itself says of the sharing; the member may come back from its settings. */
function PhoneState({ palette, isOn }: { palette: Palette; isOn: boolean }) {
  const t = useT();
  const openSettings = usePhoneSettings();
  const [phone, setPhone] = useState({ isAllowed: true, waiting: 0 });
  useEffect(() => {
    let isShown = true;
    async function look() {
      const [isAllowed, waiting] = await Promise.all([hasTrackingPermission(), bufferedCount()]);
      if (isShown) setPhone({ isAllowed, waiting });
    }
    void look();
    const stopWatching = watchAppState((active) => void (active && look()));
    return () => {
      isShown = false;
      stopWatching();
    };
  }, []);

  const { isAllowed, waiting } = phone;
  return (
    <>
      {isOn && !isAllowed && (
        <Touch role="link" onPress={openSettings} style={{ minHeight: touch.min, justifyContent: 'center' }}>
          <Text style={[type.label, { color: tintOn(palette, palette.primary) }]}>
            {t('mobile.backgroundLocation.notAlways')}
          </Text>
        </Touch>
      )}
      {waiting > 0 && (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>
          {t(
            waiting === 1 ? 'mobile.backgroundLocation.waitingOne' : 'mobile.backgroundLocation.waitingMany',
            { count: waiting },
          )}
        </Text>
      )}
    </>
  );
}
