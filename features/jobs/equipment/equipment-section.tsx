import { useRouter } from 'expo-router';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { describeError, ErrorText, type Palette, ReadSection, Section, type } from '@/ui';
import type { JobDetail } from '../job-detail';
import { RemovableRow } from '../removable-row';
import { AddEquipment } from './add-equipment';
import { describePiece, useJobEquipmentUsed, useRemoveJobEquipment } from './job-equipment';

interface JobEquipmentProps {
  jobId: string;
  job: JobDetail | undefined;
  canWrite: boolean;
  palette: Palette;
}

/** The customer's equipment that was worked on. */
export function JobEquipment({ jobId, job, canWrite, palette }: JobEquipmentProps) {
  const t = useT();
  const router = useRouter();
  const used = useJobEquipmentUsed(jobId);
  const removal = useRemoveJobEquipment(jobId);
  return (
    <Section palette={palette} title={t('jobs.equipment.title')}>
      <ReadSection palette={palette} read={used}>
        {(entries) =>
          entries.length > 0 ? (
            <View>
              {entries.map((entry) => (
                <RemovableRow
                  key={entry.id}
                  palette={palette}
                  name={entry.name}
                  details={[describePiece(entry), entry.notes]}
                  onOpen={() => router.navigate(`/asset/${entry.equipmentId}`)}
                  removal={
                    canWrite
                      ? {
                          title: t('mobile.act.takeOffJobConfirm', { name: entry.name }),
                          message: t('mobile.jobEquipment.removeBody'),
                          busy: removal.isPending && removal.variables === entry.id,
                          onConfirm: () => removal.mutate(entry.id),
                        }
                      : undefined
                  }
                />
              ))}
            </View>
          ) : (
            <Text style={[type.body, { color: palette.mutedForeground }]}>
              {t('jobs.equipment.emptyState')}
            </Text>
          )
        }
      </ReadSection>
      <ErrorText palette={palette} message={removal.error && describeError(removal.error)} />
      {canWrite && job && (
        <AddEquipment palette={palette} jobId={jobId} customerId={job.customer?.id ?? null} />
      )}
    </Section>
  );
}
