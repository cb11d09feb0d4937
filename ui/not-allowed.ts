import { translateNow } from '@/i18n';
import { ask } from '@/platform/dialogs';
import { hasSystemSettings, openSystemSettings } from '@/platform/links';

/** Says what the phone doesn't let the app do and what that is needed for, and leads to where it is allowed. */
export async function tellNotAllowed(title: string, why: string): Promise<void> {
  const answer = await ask(title, why, [
    { value: 'close', label: translateNow('common.close'), kind: 'cancel' },
    ...(hasSystemSettings
      ? [{ value: 'settings' as const, label: translateNow('mobile.notifications.openSettings') }]
      : []),
  ]);
  if (answer === 'settings') await openSystemSettings();
}
