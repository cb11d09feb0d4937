import type { Read } from '@/data/reading/read-problem';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Card, DetailRow, formatDate, type Palette, ReadSection } from '@/ui';
import type { AgreementEvent } from './agreements';

const STEPS: Partial<Record<string, MessageKey>> = {
  visit_scheduled: 'maintenancePlans.event.visitBooked',
  invoice_raised: 'maintenancePlans.event.invoiceRaised',
  renewal_notice: 'maintenancePlans.event.renewalNotice',
  renewed: 'maintenancePlans.event.renewed',
};

interface AgreementHistoryProps {
  palette: Palette;
  events: Read<AgreementEvent[]>;
}

/** What the service has done by itself. */
export function AgreementHistory({ palette, events }: AgreementHistoryProps) {
  const t = useT();
  return (
    <ReadSection palette={palette} read={events}>
      {(steps) =>
        steps.length > 0 && (
          <Card palette={palette} title={t('mobile.agreement.whatHappened')}>
            {steps.map(({ id, type, dueOn, detail }) => (
              <DetailRow
                key={id}
                palette={palette}
                label={formatDate(dueOn, { year: 'always' })}
                value={
                  (type === 'invoice_raised' && detail) ||
                  t(STEPS[type] ?? 'maintenancePlans.event.endedWithoutRenewing')
                }
              />
            ))}
          </Card>
        )
      }
    </ReadSection>
  );
}
