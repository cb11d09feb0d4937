import { Text } from 'react-native';
import { WEB_ORIGIN } from '@/data/config';
import { useT } from '@/data/translation';
import { shareText } from '@/platform/share';
import {
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  type Palette,
  type,
  useSubmit,
  useToast,
} from '@/ui';
import { type TeamMemberDetail, useRegenerateCalendarToken } from './team-members';

/** The link under which the member's own calendar finds their jobs. */
export function CalendarSync({ palette, member }: { palette: Palette; member: TeamMemberDetail }) {
  const t = useT();
  const { showToast } = useToast();
  const regenerate = useSubmit(useRegenerateCalendarToken(member.id), {
    label: t('mobile.member.regenerate'),
    done: () => ({ title: t('mobile.member.newLinkGenerated'), variant: 'success' }),
  });
  const link = member.calendarFeedToken && `${WEB_ORIGIN}/calendar/${member.calendarFeedToken}`;
  const share = (text: string) =>
    void shareText(text).catch((error) => showToast({ title: describeError(error), variant: 'error' }));
  return (
    <Card palette={palette} title={t('team.detail.calendarSync.title')}>
      <Text style={[type.body, { color: palette.foreground }]}>
        {t('team.detail.calendarSync.description')}
      </Text>
      {link && (
        <>
          <Text selectable numberOfLines={2} style={[type.caption, { color: palette.mutedForeground }]}>
            {link}
          </Text>
          <Button
            variant="quiet"
            palette={palette}
            label={t('mobile.member.shareLink')}
            onPress={() => share(link)}
          />
        </>
      )}
      <Button
        variant="quiet"
        palette={palette}
        label={regenerate.label}
        busy={regenerate.busy}
        onPress={() =>
          confirmDestructive({
            title: t('mobile.member.regenerateAsk'),
            message: t('mobile.member.regenerateWarn'),
            confirmLabel: regenerate.label,
            onConfirm: () => regenerate.send(),
          })
        }
      />
      <ErrorText palette={palette} message={regenerate.problem && describeError(regenerate.problem)} />
    </Card>
  );
}
