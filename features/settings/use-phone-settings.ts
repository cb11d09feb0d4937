import { useT } from '@/data/translation';
import { openSystemSettings } from '@/platform/links';
import { useToast } from '@/ui';

/** Opens the app's page in the phone's settings, where its permissions are. */
export function usePhoneSettings() {
  const t = useT();
  const { showToast } = useToast();
  return () =>
    void openSystemSettings().catch(() =>
      showToast({ title: t('mobile.attachments.cannotOpen'), variant: 'warning' }),
    );
}
