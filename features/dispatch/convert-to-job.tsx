import { useState } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useAssignableMembers } from '@/features/jobs/assignable-members';
import { toLocalDateTime } from '@/features/jobs/local-date-time';
import {
  Button,
  Card,
  Chip,
  DateRangePicker,
  describeError,
  ErrorText,
  formatDay,
  headingLevel,
  type Palette,
  ReadSection,
  Sheet,
  type Submit,
  spacing,
  TimeWheel,
  timeLabel,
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
  const [start, setStart] = useState<Start>({ day: null, minutes: null });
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
        <WhenCard palette={palette} start={start} onChange={setStart} />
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

interface Start {
  /** A day key. */
  day: string | null;
  /** Counted from midnight. */
  minutes: number | null;
}

/** Nine o'clock. */
const USUAL_START = 540;

interface WhenCardProps {
  palette: Palette;
  start: Start;
  onChange: (start: Start) => void;
}

function WhenCard({ palette, start, onChange }: WhenCardProps) {
  const t = useT();
  const [isOpen, setOpen] = useState(false);
  const { day, minutes } = start;
  const calendarLabel = () => {
    if (isOpen) return t('common.import.done');
    return t(day ? 'mobile.expense.changeDay' : 'mobile.emailJob.giveItADay');
  };
  return (
    <Card palette={palette} title={t('automations.builder.when')}>
      <Text aria-live="polite" style={[type.body, { color: palette.foreground }]}>
        {day && minutes !== null
          ? t('mobile.jobList.dayAndTime', { day: formatDay(day), time: timeLabel(minutes) })
          : t('mobile.emailJob.notScheduled')}
      </Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>
        {t('mobile.convert.scheduleHint')}
      </Text>
      <Button variant="quiet" palette={palette} label={calendarLabel()} onPress={() => setOpen(!isOpen)} />
      {day && !isOpen && (
        <Button
          variant="quiet"
          palette={palette}
          label={t('mobile.emailJob.leaveUnscheduled')}
          onPress={() => onChange({ day: null, minutes: null })}
        />
      )}
      {isOpen && (
        <DateRangePicker
          single
          palette={palette}
          start={day}
          end={day}
          onChange={(range) => onChange({ day: range.start, minutes: minutes ?? USUAL_START })}
        />
      )}
      {day && (
        <TimeWheel
          palette={palette}
          label={t('mobile.emailJob.at')}
          allowNone={t('mobile.emailJob.noTime')}
          value={minutes}
          onChange={(time) => onChange({ day, minutes: time })}
        />
      )}
    </Card>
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
