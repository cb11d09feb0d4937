import { useRouter } from 'expo-router';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { StageChip } from '@/features/jobs/stages/stage-chip';
import { resolveStage, useWorkflowStages } from '@/features/jobs/stages/workflow-stages';
import { Card, ListRow, type Palette, spacing, type } from '@/ui';
import type { InvoiceDetail } from './invoice';

/** The job and the customer behind an invoice. */
export function WhatItIsFor({ palette, invoice }: { palette: Palette; invoice: InvoiceDetail }) {
  const t = useT();
  const router = useRouter();
  const { data: stages } = useWorkflowStages();
  const { job, customer } = invoice;
  return (
    <Card rows palette={palette} title={t('mobile.invoice.whatFor')}>
      {job ? (
        <ListRow
          palette={palette}
          title={job.title}
          subtitle={job.number === null ? null : t('mobile.invoice.jobNumber', { number: job.number })}
          trailing={
            <StageChip
              palette={palette}
              stage={resolveStage(stages, job.tradeConfigId, job.stageKey)}
              fallbackKey={job.stageKey}
            />
          }
          last={!customer}
          onPress={() => router.navigate(`/job/${job.id}`)}
        />
      ) : (
        <View
          style={{
            padding: spacing.lg,
            borderBottomWidth: customer ? StyleSheet.hairlineWidth : 0,
            borderBottomColor: palette.border,
          }}
        >
          <Text style={[type.caption, { color: palette.mutedForeground }]}>{t('mobile.invoice.noJob')}</Text>
        </View>
      )}
      {customer && (
        <ListRow
          last
          palette={palette}
          title={customer.fullName}
          subtitle={customer.email || customer.phone}
          onPress={() => router.navigate(`/customer/${customer.id}`)}
        />
      )}
    </Card>
  );
}
