import { useQuery, useQueryClient } from '@tanstack/react-query';
import { apiGet, apiPut } from '@/data/api';
import { dataOf, supabase } from '@/data/backend';
import { showSaved } from '@/data/reading/show-saved';
import { useWrite } from '@/data/sending/use-write';
import { useSession } from '@/data/session';

/** The business's colours as "#rrggbb"; null for the standard one. */
export interface ColorTheme {
  backgroundHex: string | null;
  accentHex: string | null;
}

export function useColorTheme() {
  const businessId = useSession().membership?.businessId;
  return useQuery({
    queryKey: ['color-theme', businessId],
    queryFn: () => fetchColorTheme(businessId ?? ''),
    enabled: Boolean(businessId),
  });
}

async function fetchColorTheme(businessId: string): Promise<ColorTheme> {
  const data = await supabase
    .from('businesses')
    .select('background_color, primary_color')
    .eq('id', businessId)
    .maybeSingle()
    .then(dataOf);
  return { backgroundHex: data?.background_color ?? null, accentHex: data?.primary_color ?? null };
}

export function useSaveColorTheme() {
  const client = useQueryClient();
  const { refresh } = useSession();
  return useWrite({
    changes: 'settings',
    place: 'colour-theme',
    write: async (theme: ColorTheme) => {
      const colours = { backgroundColor: theme.backgroundHex, primaryColor: theme.accentHex };
      await apiPut('/api/mobile/settings/appearance', colours);
      await showSaved(client, ['color-theme'], () => theme);
      // The session brings the colours to every screen.
      await refresh();
    },
  });
}

interface PaymentChoices {
  /** Keys of payment methods in stored order; the web app may know more of them. */
  acceptedPaymentMethods: string[];
  iban: string | null;
}

export interface PaymentSettings extends PaymentChoices {
  /** Whether the member may change them. */
  canManage: boolean;
}

export const usePaymentSettings = () =>
  useQuery({
    queryKey: ['payment-settings'],
    queryFn: () => apiGet<PaymentSettings>('/api/mobile/settings/payments'),
  });

export function useSavePaymentSettings() {
  const client = useQueryClient();
  return useWrite({
    changes: 'settings',
    place: 'payment-settings',
    write: async (choices: PaymentChoices) => {
      await apiPut('/api/mobile/settings/payments', choices);
      await showSaved<PaymentSettings>(client, ['payment-settings'], (shown) => ({ ...shown, ...choices }));
    },
  });
}

export type DigestFrequency = 'off' | 'daily' | 'weekly';

/** When the business is told that something is amiss, in minutes; null for never. */
export interface AlertSettings {
  job_late_start_alert_minutes: number | null;
  job_overdue_progress_alert_minutes: number | null;
  job_reminder_minutes_before: number | null;
  digest_frequency: DigestFrequency;
  digest_sections?: string[];
}

interface AccountSettings {
  alerts: AlertSettings;
}

export const useAccountSettings = () =>
  useQuery({
    queryKey: ['account-settings'],
    queryFn: () => apiGet<AccountSettings>('/api/mobile/settings/account'),
  });

/** One group of the settings; the service leaves the others as they are. */
type AlertChange = Partial<AlertSettings>;

/** The service reads these settings under other names than it sends them. */
const SENT_AS = {
  job_late_start_alert_minutes: 'jobLateStartAlertMinutes',
  job_overdue_progress_alert_minutes: 'jobOverdueProgressAlertMinutes',
  job_reminder_minutes_before: 'jobReminderMinutesBefore',
  digest_frequency: 'digestFrequency',
  digest_sections: 'digestSections',
} satisfies Record<keyof AlertSettings, string>;

/** `group` names those that are saved together. */
export function useSaveAlertSettings(group: string) {
  const client = useQueryClient();
  return useWrite({
    changes: 'settings',
    place: `alerts:${group}`,
    write: async (change: AlertChange) => {
      const named = Object.entries(change).map(([name, value]) => [
        SENT_AS[name as keyof AlertSettings],
        value,
      ]);
      await apiPut('/api/mobile/settings/alerts', Object.fromEntries(named));
      await showSaved<AccountSettings>(client, ['account-settings'], ({ alerts }) => ({
        alerts: { ...alerts, ...change },
      }));
    },
  });
}
