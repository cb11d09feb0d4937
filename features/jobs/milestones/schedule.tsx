import { useRouter } from 'expo-router';
import { Text } from 'react-native';
import { useT } from '@/data/translation';
import { ask } from '@/platform/dialogs';
import { toCents } from '@/rules';
import {
  Badge,
  Button,
  Card,
  confirmDestructive,
  describeError,
  ErrorText,
  formatCurrency,
  formatDate,
  type Palette,
  ReadSection,
  type,
  useSubmit,
} from '@/ui';
import { ButtonPair } from '../button-pair';
import { Amount, PricedEntry } from '../priced-entry';
import {
  type PaymentMilestone,
  useDeleteMilestone,
  useInvoiceMilestone,
  useJobMilestones,
} from './milestones';

interface ScheduleProps {
  palette: Palette;
  jobId: string;
  currency: string;
}

export function Schedule({ palette, jobId, currency }: ScheduleProps) {
  const t = useT();
  const router = useRouter();
  const milestones = useJobMilestones(jobId);
  const removal = useDeleteMilestone(jobId);
  const invoicing = useInvoiceMilestone(jobId);
  const invoice = useSubmit(invoicing, {
    label: t('jobs.paymentSchedule.createInvoice'),
    beginsAnew: true,
    leave: (answer) => router.push(answer?.invoiceId ? `/invoice/${answer.invoiceId}` : '/invoices'),
    done: (_answer, { name }) => ({
      title: t('maintenancePlans.event.invoiceRaised'),
      description: name,
      variant: 'success',
    }),
  });
  const money = (amount: number) => formatCurrency(toCents(amount), currency);
  const total = (milestones.data ?? []).reduce((sum, { amount }) => sum + amount, 0);

  async function bill(milestone: PaymentMilestone) {
    const { name, amount } = milestone;
    const answer = await ask(
      t('mobile.milestones.invoiceConfirm', { name }),
      t('mobile.milestones.invoiceBody', { amount: money(amount) }),
      [
        { value: 'not-yet', label: t('mobile.milestones.notYet'), kind: 'cancel' },
        { value: 'raise', label: t('mobile.milestones.raiseIt') },
      ],
    );
    if (answer === 'raise') invoice.send(milestone);
  }
  const remove = ({ id }: PaymentMilestone) =>
    confirmDestructive({
      title: t('mobile.milestones.removeTitle'),
      message: t('jobs.paymentSchedule.removeConfirm'),
      cancelLabel: t('mobile.common.keep'),
      confirmLabel: t('common.remove'),
      onConfirm: () => removal.mutate(id),
    });

  return (
    <Card
      palette={palette}
      title={t('jobs.paymentSchedule.scheduled')}
      action={total > 0 && <Amount palette={palette} text={money(total)} />}
    >
      <ReadSection palette={palette} read={milestones}>
        {(list) =>
          list.length > 0 ? (
            list.map((milestone, place) => (
              <MilestoneRow
                key={milestone.id}
                palette={palette}
                milestone={milestone}
                amount={money(milestone.amount)}
                isFirst={place === 0}
                isNext={milestone === list.find(({ invoiceId }) => !invoiceId)}
                deaf={removal.isPending || invoice.busy}
                removing={removal.isPending && removal.variables === milestone.id}
                billing={invoice.busy && invoicing.variables?.id === milestone.id}
                onBill={() => void bill(milestone)}
                onRemove={() => remove(milestone)}
              />
            ))
          ) : (
            <Text style={[type.body, { color: palette.mutedForeground }]}>
              {t('jobs.paymentSchedule.empty')}
            </Text>
          )
        }
      </ReadSection>
      <ErrorText palette={palette} message={removal.error && describeError(removal.error)} />
      <ErrorText palette={palette} message={invoice.problem && describeError(invoice.problem)} />
    </Card>
  );
}

interface MilestoneRowProps {
  palette: Palette;
  milestone: PaymentMilestone;
  amount: string;
  isFirst: boolean;
  /** It is the one to bill now. */
  isNext: boolean;
  /** Something of the schedule is being changed. */
  deaf: boolean;
  removing: boolean;
  billing: boolean;
  onBill: () => void;
  onRemove: () => void;
}

function MilestoneRow(props: MilestoneRowProps) {
  const { palette, milestone, amount, isFirst, isNext, deaf, removing, billing, onBill, onRemove } = props;
  const t = useT();
  const { name, percent, dueAt, invoiceId } = milestone;
  const detail = [
    percent !== null && t('mobile.milestones.percentOfJob', { percent }),
    dueAt && t('mobile.milestones.dueOn', { when: formatDate(dueAt, { year: 'never' }) }),
  ]
    .filter(Boolean)
    .join(' · ');
  return (
    <PricedEntry
      palette={palette}
      name={name}
      detail={detail}
      amount={amount}
      state={
        invoiceId && <Badge palette={palette} tone="success" label={t('jobs.paymentSchedule.invoiced')} />
      }
      isFirst={isFirst}
    >
      {!invoiceId && (
        <ButtonPair>
          <Button
            variant="quiet"
            size="small"
            palette={palette}
            label={t('common.remove')}
            busy={removing}
            disabled={deaf}
            style={{ flex: 1 }}
            onPress={onRemove}
          />
          <Button
            variant={isNext ? 'primary' : 'quiet'}
            size="small"
            palette={palette}
            label={t('jobs.paymentSchedule.createInvoice')}
            busy={billing}
            disabled={deaf}
            style={{ flex: 1 }}
            onPress={onBill}
          />
        </ButtonPair>
      )}
    </PricedEntry>
  );
}
