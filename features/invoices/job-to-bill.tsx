import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { inEnglish, useT } from '@/data/translation';
import { DocumentLinks } from '@/features/sales/documents/document-links';
import type { MoneyDocument } from '@/features/sales/documents/documents';
import { Button, Card, type Palette, type } from '@/ui';

export interface JobToBill {
  id: string;
  /** Absent while it is being read. */
  title?: string;
  unbilledMinutes: number;
  /** Those that it has already. */
  invoices: readonly MoneyDocument[];
  /** Those that the customer has approved for it: they can be billed as well. */
  estimates: readonly MoneyDocument[];
}

/** What the member should know of the job before billing it: time without a price, and what else it is billed with. */
export function JobToBillCard({ palette, job }: { palette: Palette; job: JobToBill }) {
  const t = useT();
  const router = useRouter();
  const { unbilledMinutes: minutes } = job;
  const hours = Math.floor(minutes / 60);
  const rest = String(minutes % 60).padStart(2, '0');
  const caption = [type.caption, { color: palette.mutedForeground }];
  return (
    <Card
      palette={palette}
      title={t('mobile.newInvoice.billing')}
      tone={minutes > 0 || job.invoices.length > 0 ? 'warn' : 'default'}
    >
      <Text style={[type.heading, { color: palette.foreground }]}>
        {job.title ?? t('mobile.newInvoice.thisJob')}
      </Text>
      <DocumentLinks palette={palette} documents={[...job.estimates, ...job.invoices]} />
      <Text style={caption}>{t('mobile.newInvoice.jobMovesHint')}</Text>
      {minutes > 0 && (
        <>
          <Text style={[type.body, { color: palette.foreground }]}>
            {inEnglish(
              `${hours}h ${rest}m of tracked time on this job has not been billed.`,
              t('jobs.timeTracking.billUnbilled', { hours: `${hours}:${rest}` }),
            )}
          </Text>
          <Text style={caption}>{t('mobile.newInvoice.hoursHint')}</Text>
          <Button
            variant="quiet"
            size="small"
            palette={palette}
            label={t('jobs.timeTracking.billAction')}
            onPress={() => router.navigate(`/job/time/${job.id}`)}
          />
        </>
      )}
    </Card>
  );
}
