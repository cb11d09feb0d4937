import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { toCents } from '@/rules';
import {
  describeError,
  ErrorText,
  formatCurrency,
  type Palette,
  ReadSection,
  Section,
  SendingFiles,
  type,
} from '@/ui';
import { RemovableRow } from '../removable-row';
import { AddExpense } from './add-expense';
import { useDeleteJobExpense, useExpensesWithReceipts, useJobExpenses } from './job-expenses';

interface JobExpensesProps {
  jobId: string;
  canWrite: boolean;
  palette: Palette;
}

/** What was spent for the job besides the stock. */
export function JobExpenses({ jobId, canWrite, palette }: JobExpensesProps) {
  const t = useT();
  const currency = useCurrency();
  const expenses = useJobExpenses(jobId);
  const removal = useDeleteJobExpense(jobId);
  const receipts = useExpensesWithReceipts(jobId);
  const money = (amount: number) => formatCurrency(toCents(amount), currency);
  const total = (expenses.data ?? []).reduce((sum, { amount }) => sum + amount, 0);
  return (
    <Section palette={palette} title={t('jobs.expenses.title')} end={total > 0 ? money(total) : null}>
      <ReadSection palette={palette} read={expenses}>
        {(list) =>
          list.length > 0 ? (
            <View>
              {list.map(({ id, description, amount }) => (
                <RemovableRow
                  key={id}
                  palette={palette}
                  name={description}
                  amount={money(amount)}
                  removal={
                    canWrite
                      ? {
                          title: t('mobile.jobExpenses.removeConfirm', { description }),
                          message: t('mobile.jobExpenses.comesBackOff', { amount: money(amount) }),
                          busy: removal.isPending && removal.variables === id,
                          onConfirm: () => removal.mutate(id),
                        }
                      : undefined
                  }
                />
              ))}
            </View>
          ) : (
            receipts.files.length === 0 && (
              <Text style={[type.body, { color: palette.mutedForeground }]}>
                {t('jobs.expenses.emptyState')}
              </Text>
            )
          )
        }
      </ReadSection>
      <ErrorText palette={palette} message={removal.error && describeError(removal.error)} />
      <SendingFiles
        palette={palette}
        sending={receipts}
        nameOf={({ to: { fields } }) => `${fields.description} · ${money(Number(fields.amount))}`}
      />
      {canWrite && <AddExpense palette={palette} jobId={jobId} sendWithReceipt={receipts.send} />}
    </Section>
  );
}
