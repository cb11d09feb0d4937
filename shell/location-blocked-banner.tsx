import { useT } from '@/data/translation';
import { usePhoneSettings } from '@/features/settings/use-phone-settings';
import { usePalette } from '@/ui';
import { BottomBarButton } from './bottom-bar';

/** Says that the phone keeps the member's hours from being recorded, and leads to where they can allow it. */
export function LocationBlockedBanner() {
  const palette = usePalette();
  const t = useT();
  return (
    <BottomBarButton
      isAlarm
      palette={palette}
      icon="location-outline"
      text={t('mobile.locationBlocked.banner')}
      lines={3}
      label={t('mobile.locationBlocked.a11y')}
      onPress={usePhoneSettings()}
    />
  );
}
