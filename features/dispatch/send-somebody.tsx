import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useAssignableMembers } from '@/features/jobs/assignable-members';
import {
  Button,
  describeError,
  ErrorText,
  Heading,
  headingLevel,
  ListRow,
  Loading,
  PageGround,
  type Palette,
  ReadSection,
  Sheet,
  spacing,
  tintOn,
  touch,
  type,
  useSubmit,
} from '@/ui';
import { describeDistance, useNearestTechnicians } from './nearest';
import { type Chosen, useSendMember } from './send-member';

interface SendSomebodyProps {
  palette: Palette;
  job: { id: string; title: string };
  onClose: () => void;
}

/** Who goes: the nearest, or anybody by name. One tap sends them. */
export function SendSomebody({ palette, job, onClose }: SendSomebodyProps) {
  const t = useT();
  const seesPositions = useMay('team:viewLocations');
  const members = useAssignableMembers();
  const title = t('mobile.sendSomebody.title');
  const send = useSubmit(useSendMember(job.id), {
    label: title,
    leave: (answer) => answer && onClose(),
    done: (answer, { name }) =>
      answer && {
        title: t('mobile.sendSomebody.nameIsOnIt', { name }),
        ...(answer.warning ? { description: answer.warning, variant: 'warning' } : { variant: 'success' }),
      },
  });

  return (
    <Sheet visible palette={palette} label={title} onClose={onClose}>
      <Text {...headingLevel(1)} style={[type.title, { color: palette.foreground }]}>
        {title}
      </Text>
      <Text style={[type.caption, { color: palette.mutedForeground }]}>{job.title}</Text>
      <ScrollView style={[styles.list, send.busy && { opacity: 0.5 }]}>
        <PageGround>
          {seesPositions && <Nearest palette={palette} jobId={job.id} onChoose={send.send} />}
          <Heading palette={palette} style={styles.heading}>
            {t('mobile.sendSomebody.everybody')}
          </Heading>
          <ReadSection palette={palette} read={members}>
            {(everybody) =>
              everybody.map(({ id, fullName, roleName }, place) => (
                <ListRow
                  key={id}
                  palette={palette}
                  title={fullName}
                  subtitle={roleName}
                  last={place === everybody.length - 1}
                  onPress={() => send.send({ id, name: fullName })}
                />
              ))
            }
          </ReadSection>
        </PageGround>
      </ScrollView>
      <View style={{ gap: spacing.sm, paddingTop: spacing.md }}>
        <ErrorText palette={palette} message={send.problem && describeError(send.problem)} />
        <Button
          variant="quiet"
          palette={palette}
          label={t('common.cancel')}
          busy={send.busy}
          onPress={onClose}
        />
      </View>
    </Sheet>
  );
}

interface NearestProps {
  palette: Palette;
  jobId: string;
  onChoose: (chosen: Chosen) => void;
}

function Nearest({ palette, jobId, onChoose }: NearestProps) {
  const t = useT();
  const [asked, setAsked] = useState(false);
  const { data, error, isFetching, ask } = useNearestTechnicians(jobId);
  const quiet = [type.caption, { color: palette.mutedForeground }];
  const whoIsNearest = (
    <Button
      variant="quiet"
      size="small"
      inline
      palette={palette}
      label={t('mobile.sendSomebody.whoIsNearest')}
      onPress={() => {
        setAsked(true);
        ask();
      }}
    />
  );

  const answer = () => {
    if (!asked) {
      return (
        <>
          <Text style={quiet}>{t('mobile.sendSomebody.hint')}</Text>
          {whoIsNearest}
        </>
      );
    }
    if (isFetching) {
      return (
        <View style={{ height: touch.min }}>
          <Loading palette={palette} />
        </View>
      );
    }
    if (error) {
      return (
        <>
          <ErrorText palette={palette} message={describeError(error)} />
          {whoIsNearest}
        </>
      );
    }
    if (!data?.technicians.length) return <Text style={quiet}>{t('mobile.sendSomebody.noPositions')}</Text>;
    return (
      <View style={{ marginHorizontal: -spacing.lg }}>
        {data.technicians.map((technician) => (
          <ListRow
            key={technician.teamMemberId}
            palette={palette}
            title={technician.name}
            subtitle={describeDistance(technician)}
            onPress={() => onChoose({ id: technician.teamMemberId, name: technician.name })}
          />
        ))}
        {data.limitReached && (
          <Text style={[type.caption, styles.note, { color: tintOn(palette, palette.warning) }]}>
            {t('mobile.sendSomebody.lookupsSpent')}
          </Text>
        )}
      </View>
    );
  };
  return (
    <View style={styles.nearest}>
      <Heading palette={palette}>{t('mobile.sendSomebody.nearest')}</Heading>
      {answer()}
    </View>
  );
}

const styles = StyleSheet.create({
  // The rows bring their own room at the sides.
  list: { flexShrink: 1, marginHorizontal: -spacing.lg, marginTop: spacing.md },
  heading: { paddingHorizontal: spacing.lg, paddingTop: spacing.md },
  nearest: { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingBottom: spacing.md },
  note: { paddingHorizontal: spacing.lg, paddingTop: spacing.sm },
});
