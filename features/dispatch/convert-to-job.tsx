import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useAssignableMembers } from '@/features/jobs/assignable-members';
import { toLocalDateTime } from '@/features/jobs/booking/local-date-time';
import { type Start, StartPicker, UNPLANNED } from '@/features/planning/start-picker';
import {
  Button,
  Card,
  Chip,
  describeError,
  ErrorText,
  headingLevel,
  type Palette,
  ReadSection,
  Sheet,
  type Submit,
  spacing,
  type,
} from '@/ui';
import type { JobPlan } from './requests';

interface ConvertToJobProps {
  palette: Palette;
  heading: string;
  subheading?: string | null;
  submit: Submit<JobPlan>;
  onClose: () => void;
}

/** Makes a job of a request: when it is to be done, and who goes. Both can wait. */
export function ConvertToJob({ palette, heading, subheading, submit, onClose }: ConvertToJobProps) {
  const t = useT();
  const canAssign = useMay('jobs:assign');
  const [start, setStart] = useState<Start>(UNPLANNED);
  const [chosen, setChosen] = useState<string[]>([]);
  const plan: JobPlan = {
    scheduledStartLocal: toLocalDateTime(start.day, start.minutes) ?? undefined,
    assignedTeamMemberIds: chosen,
  };
  return (
    <Sheet visible tall palette={palette} label={heading} onClose={onClose}>
      <Text {...headingLevel(1)} style={[type.title, { color: palette.foreground }]}>
        {heading}
      </Text>
      {subheading && <Text style={[type.caption, { color: palette.mutedForeground }]}>{subheading}</Text>}
      <ScrollView
        style={{ flexShrink: 1, marginHorizontal: -spacing.lg }}
        contentContainerStyle={{ gap: spacing.xl, padding: spacing.lg }}
      >
        <Card palette={palette} title={t('automations.builder.when')}>
          <StartPicker
            palette={palette}
            start={start}
            hint={t('mobile.convert.scheduleHint')}
            onChange={setStart}
          />
        </Card>
        {canAssign && <WhoCard palette={palette} chosen={chosen} onChange={setChosen} />}
      </ScrollView>
      <ErrorText palette={palette} message={submit.problem && describeError(submit.problem)} />
      <View style={{ flexDirection: 'row', gap: spacing.md, paddingTop: spacing.md }}>
        <Button
          variant="quiet"
          palette={palette}
          label={t('common.cancel')}
          style={{ flex: 1 }}
          onPress={onClose}
        />
        <Button
          palette={palette}
          label={submit.label}
          busy={submit.busy}
          style={{ flex: 1 }}
          onPress={() => submit.send(plan)}
        />
      </View>
    </Sheet>
  );
}

interface WhoCardProps {
  palette: Palette;
  chosen: string[];
  onChange: (memberIds: string[]) => void;
}

function WhoCard({ palette, chosen, onChange }: WhoCardProps) {
  const t = useT();
  const members = useAssignableMembers();
  if (members.data?.length === 0) return null;
  const toggle = (id: string) =>
    onChange(chosen.includes(id) ? chosen.filter((other) => other !== id) : [...chosen, id]);
  return (
    <Card palette={palette} title={t('mobile.convert.whoGoes')}>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {inEnglish(
          'Optional. A job with somebody on it starts a stage further on.',
          t('common.lineItems.optional'),
        )}
      </Text>
      <ReadSection palette={palette} read={members}>
        {(everybody) => (
          <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
            {everybody.map(({ id, fullName }) => (
              <Chip
                key={id}
                palette={palette}
                label={fullName}
                selected={chosen.includes(id)}
                onPress={() => toggle(id)}
              />
            ))}
          </View>
        )}
      </ReadSection>
    </Card>
  );
}
