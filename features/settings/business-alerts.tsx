import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { DIGEST_SECTION_IDS } from '@/rules';
import {
  Card,
  Field,
  type Palette,
  ReadSection,
  Segmented,
  SubmitFooter,
  spacing,
  type,
  useEdits,
  useSubmit,
} from '@/ui';
import { type AlertSettings, useAccountSettings, useSaveAlertSettings } from './business-choices';

/** When the business is told that something is amiss. Each group is saved by itself. */
export function BusinessAlerts({ palette }: { palette: Palette }) {
  const t = useT();
  return (
    <Card palette={palette} title={t('mobile.notifications.whatBusinessGets')}>
      <ReadSection palette={palette} read={useAccountSettings()}>
        {({ alerts }) => (
          <View style={{ gap: spacing.xl }}>
            <Thresholds palette={palette} alerts={alerts} />
            <Reminder palette={palette} alerts={alerts} />
            <Digest palette={palette} alerts={alerts} />
          </View>
        )}
      </ReadSection>
    </Card>
  );
}

interface GroupProps {
  palette: Palette;
  alerts: AlertSettings;
}

/** Minutes as typed: null for none, undefined for a text that can't be read. */
export function readMinutes(typed: string): number | null | undefined {
  const text = typed.trim();
  if (text === '') return null;
  return /^\d+$/.test(text) ? Number(text) : undefined;
}

function useGroup<Fields extends object>(stored: Fields, label: string) {
  const t = useT();
  const submit = useSubmit(useSaveAlertSettings(Object.keys(stored).join()), {
    label,
    done: () => ({ title: t('common.saved'), variant: 'success' }),
  });
  const form = useEdits(stored, submit);
  const minutes = (name: Parameters<typeof form.text>[0]) => {
    const field = form.text(name);
    const isUnreadable = readMinutes(field.value) === undefined;
    return {
      ...field,
      keyboardType: 'number-pad' as const,
      error: isUnreadable ? t('errors.validation.checkTheForm') : null,
    };
  };
  return { form, submit, minutes };
}

const typed = (minutes: number | null) => (minutes === null ? '' : String(minutes));

function Thresholds({ palette, alerts }: GroupProps) {
  const t = useT();
  const { form, submit, minutes } = useGroup(
    {
      lateStart: typed(alerts.job_late_start_alert_minutes),
      noProgress: typed(alerts.job_overdue_progress_alert_minutes),
    },
    t('mobile.notifications.saveThresholds'),
  );
  const lateStart = readMinutes(form.fields.lateStart);
  const noProgress = readMinutes(form.fields.noProgress);
  return (
    <View style={{ gap: spacing.md }}>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.notifications.thresholdsHint')}
      </Text>
      <Field
        palette={palette}
        {...minutes('lateStart')}
        label={t('mobile.notifications.lateStart')}
        placeholder="15"
        hint={t('mobile.notifications.lateStartHint')}
      />
      <Field
        palette={palette}
        {...minutes('noProgress')}
        label={t('mobile.notifications.noProgress')}
        placeholder="120"
        hint={t('mobile.notifications.noProgressHint')}
      />
      <SubmitFooter
        quiet
        palette={palette}
        submit={submit}
        input={
          lateStart === undefined || noProgress === undefined
            ? null
            : { job_late_start_alert_minutes: lateStart, job_overdue_progress_alert_minutes: noProgress }
        }
      />
    </View>
  );
}

function Reminder({ palette, alerts }: GroupProps) {
  const t = useT();
  const { form, submit, minutes } = useGroup(
    { before: typed(alerts.job_reminder_minutes_before) },
    t('mobile.notifications.saveReminder'),
  );
  const before = readMinutes(form.fields.before);
  return (
    <View style={{ gap: spacing.md }}>
      <Field
        palette={palette}
        {...minutes('before')}
        label={t('mobile.notifications.remindCustomer')}
        placeholder="60"
        hint={t('mobile.notifications.remindHint')}
      />
      <SubmitFooter
        quiet
        palette={palette}
        submit={submit}
        input={before === undefined ? null : { job_reminder_minutes_before: before }}
      />
    </View>
  );
}

function Digest({ palette, alerts }: GroupProps) {
  const t = useT();
  const { form, submit } = useGroup(
    { frequency: alerts.digest_frequency },
    t('mobile.notificationSettings.saveDigest'),
  );
  const { frequency } = form.fields;
  return (
    <View style={{ gap: spacing.md }}>
      <Segmented
        palette={palette}
        label={t('mobile.notifications.digest')}
        value={frequency}
        options={[
          { value: 'off', label: t('reports.schedules.off') },
          { value: 'daily', label: t('mobile.notifications.daily') },
          { value: 'weekly', label: t('jobs.addDialog.weekly') },
        ]}
        onChange={(chosen) => form.edit({ frequency: chosen })}
      />
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.notifications.digestHint')}
      </Text>
      <SubmitFooter
        quiet
        palette={palette}
        submit={submit}
        input={{
          digest_frequency: frequency,
          digest_sections: alerts.digest_sections ?? [...DIGEST_SECTION_IDS],
        }}
      />
    </View>
  );
}
