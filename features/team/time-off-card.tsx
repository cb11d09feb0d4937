import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useMyTeamMemberId } from '@/data/my-team-member';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { leaveWindowLabel } from '@/rules';
import {
  Badge,
  Button,
  Card,
  describeError,
  ErrorText,
  formatDayRange,
  type Palette,
  ReadSection,
  spacing,
  type,
  useSubmit,
  useToday,
} from '@/ui';
import { TIME_OFF_LOOKS, type TimeOffRequest, useRemoveTimeOff, useTimeOff } from './time-off';
import { TimeOffForm } from './time-off-form';

/** The member's own time off, for a manager everybody's, and the way to ask for more. */
export function TimeOffCard({ palette }: { palette: Palette }) {
  const t = useT();
  const manages = useMay('team:manage');
  const ownId = useMyTeamMemberId();
  return (
    <Card palette={palette} title={t('team.availabilityAndTimeOff')}>
      <ReadSection palette={palette} read={useTimeOff()}>
        {(everybodys) => (
          <Requests
            palette={palette}
            requests={manages ? everybodys : everybodys.filter(({ teamMemberId }) => teamMemberId === ownId)}
            withNames={manages}
          />
        )}
      </ReadSection>
      <TimeOffForm palette={palette} />
    </Card>
  );
}

/** More than this are easier to read without those that are over. */
const MOST_AT_ONCE = 20;

interface RequestsProps {
  palette: Palette;
  requests: TimeOffRequest[];
  withNames: boolean;
}

function Requests({ palette, requests, withNames }: RequestsProps) {
  const t = useT();
  const today = useToday();
  const [showsAll, setShowsAll] = useState(false);
  const hidesPast = requests.length > MOST_AT_ONCE && !showsAll;
  const shown = hidesPast ? requests.filter(({ endDate }) => endDate >= today) : requests;
  return (
    <View>
      {hidesPast && shown.length < requests.length && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('activity.older')}
          onPress={() => setShowsAll(true)}
        />
      )}
      {shown.map((request) => (
        <RequestRow key={request.id} palette={palette} request={request} withName={withNames} />
      ))}
      {requests.length === 0 && (
        <Text style={[type.body, { color: palette.mutedForeground }]}>{t('team.noTimeOffScheduled')}</Text>
      )}
    </View>
  );
}

interface RequestRowProps {
  palette: Palette;
  request: TimeOffRequest;
  withName: boolean;
}

function RequestRow({ palette, request, withName }: RequestRowProps) {
  const t = useT();
  const remove = useSubmit(useRemoveTimeOff(), {
    label: t('team.removeTimeOff'),
    done: () => ({ title: t('chat.members.removed'), variant: 'success' }),
  });
  const { memberName, startDate, endDate, reason, decisionNote, status } = request;
  const look = TIME_OFF_LOOKS[status];
  const when = leaveWindowLabel(request, formatDayRange(startDate, endDate));
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <View style={[styles.request, { borderBottomColor: palette.border }]}>
      <Text style={[type.body, { color: palette.foreground }]}>
        {withName ? `${memberName} · ${when}` : when}
      </Text>
      <View style={styles.below}>
        <View style={styles.facts}>
          <Badge palette={palette} label={t(look.labelKey)} tone={look.tone} />
          {reason && <Text style={quiet}>{reason}</Text>}
          {status === 'declined' && decisionNote && <Text style={quiet}>{decisionNote}</Text>}
        </View>
        <Button
          inline
          variant="quiet"
          size="small"
          palette={palette}
          label={remove.label}
          busy={remove.busy}
          onPress={() => remove.send(request.id)}
        />
      </View>
      <ErrorText palette={palette} message={remove.problem && describeError(remove.problem)} />
    </View>
  );
}

const styles = StyleSheet.create({
  request: { gap: spacing.xs, paddingVertical: spacing.md, borderBottomWidth: StyleSheet.hairlineWidth },
  below: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  facts: { flex: 1, alignItems: 'flex-start', gap: spacing.xs },
});
