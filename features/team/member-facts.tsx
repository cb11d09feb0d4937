import { useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { shortAddress } from '@/features/sales/property-address';
import {
  Badge,
  Button,
  Card,
  DetailRow,
  formatDayRange,
  ListRow,
  type Palette,
  ReadSection,
  spacing,
  type,
} from '@/ui';
import { useMemberSkills } from './member-skills';
import type { TeamMemberDetail } from './team-members';
import { TIME_OFF_LOOKS, useTimeOff } from './time-off';
import { hoursText, WEEKDAYS } from './working-week';

interface MemberProps {
  palette: Palette;
  member: TeamMemberDetail;
}

/** What only the member and the managers see of them. */
export function MemberDetails({ palette, member }: MemberProps) {
  const t = useT();
  const router = useRouter();
  const row = (label: string, value: string | null) => (
    <DetailRow palette={palette} label={label} value={value || '—'} />
  );
  return (
    <Card palette={palette} title={t('team.detail.personalDetails')}>
      {row(t('common.phone'), member.phone)}
      {row(t('common.address'), shortAddress(member.address))}
      {row(t('mobile.member.nextOfKin'), member.nextOfKinName)}
      {row(t('mobile.member.theirNumber'), member.nextOfKinPhone)}
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.member.nextOfKinHint')}
      </Text>
      <Button
        variant="quiet"
        palette={palette}
        label={t('common.edit')}
        onPress={() => router.navigate(`/team/edit/${member.id}`)}
      />
    </Card>
  );
}

/** The services that the member can perform. */
export function MemberSkills({ palette, memberId }: { palette: Palette; memberId: string }) {
  const t = useT();
  return (
    <Card palette={palette} title={t('team.detail.skills')}>
      <ReadSection palette={palette} read={useMemberSkills(memberId)}>
        {(skills) =>
          skills.length === 0 ? (
            <Text style={[type.body, { color: palette.mutedForeground }]}>{t('team.detail.noSkills')}</Text>
          ) : (
            <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
              {skills.map(({ serviceId, name, category }) => (
                <Badge
                  wide
                  key={serviceId}
                  palette={palette}
                  label={[name, category].filter(Boolean).join(' · ')}
                />
              ))}
            </View>
          )
        }
      </ReadSection>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('team.detail.skillsHint')}</Text>
    </Card>
  );
}

/** The week in which the member usually works. */
export function MemberHours({ palette, member, canEdit }: MemberProps & { canEdit: boolean }) {
  const t = useT();
  const router = useRouter();
  return (
    <Card palette={palette} title={t('settings.preferences.workingHours')}>
      {WEEKDAYS.map((day) => {
        const hours = member.workingHours.findLast((row) => row.day === day);
        return (
          <DetailRow
            key={day}
            numeric
            palette={palette}
            label={t(`reports.schedules.weekdays.${day}`)}
            value={hours?.isOpen ? hoursText(hours) : t('team.detail.off')}
          />
        );
      })}
      {canEdit && (
        <Button
          variant="quiet"
          palette={palette}
          label={t('mobile.member.editHours')}
          onPress={() => router.navigate(`/team/hours/${member.id}`)}
        />
      )}
    </Card>
  );
}

interface MemberTimeOffProps {
  palette: Palette;
  memberId: string;
  /** Colleagues see the approved days alone. */
  seesAll: boolean;
}

export function MemberTimeOff({ palette, memberId, seesAll }: MemberTimeOffProps) {
  const t = useT();
  const timeOff = useTimeOff();
  const own = timeOff.data?.filter(
    ({ teamMemberId, status }) => teamMemberId === memberId && (seesAll || status === 'approved'),
  );
  return (
    <Card palette={palette} title={t('requests.timeOff')} rows>
      {own?.map(({ id, startDate, endDate, reason, status }, index) => (
        <ListRow
          key={id}
          palette={palette}
          title={formatDayRange(startDate, endDate)}
          subtitle={reason}
          trailing={
            <Badge
              palette={palette}
              label={t(TIME_OFF_LOOKS[status].labelKey)}
              tone={TIME_OFF_LOOKS[status].tone}
            />
          }
          last={index === own.length - 1}
        />
      ))}
      <View style={{ paddingHorizontal: spacing.lg, paddingVertical: own?.length ? 0 : spacing.md }}>
        <ReadSection palette={palette} read={timeOff}>
          {() =>
            own?.length === 0 && (
              <Text style={[type.body, { color: palette.mutedForeground }]}>
                {t('team.noTimeOffScheduled')}
              </Text>
            )
          }
        </ReadSection>
      </View>
    </Card>
  );
}
