import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useBusinessTax } from '@/features/sales/business-tax';
import { type DayPeriod, toCents } from '@/rules';
import {
  Badge,
  Card,
  confirmDestructive,
  formatCurrency,
  formatDate,
  ListRow,
  Notice,
  type Palette,
  PartOfList,
  ReadSection,
  SearchBox,
  SendingFiles,
  spacing,
  type,
  useDebouncedSearch,
  useSubmit,
} from '@/ui';
import type { AccountingOverview } from '../accounting/accounting';
import { LostTax, SupplierBills } from '../accounting/cost-rows';
import { AmountRow } from '../accounting/rows';
import {
  categoryLabel,
  type ExpenseEntry,
  type ExpenseLedgerData,
  type Person,
  useBusinessReceipts,
  useExpenses,
  useRemoveBusinessExpense,
} from './expenses';

interface ExpenseLedgerProps extends DayPeriod {
  timezone: string;
  currency: string;
  palette: Palette;
  /** All that the business spent in those days; absent while it is being read. */
  costs: AccountingOverview['costs'] | undefined;
}

/** What the business has spent in those days, with what went on its jobs. */
export function ExpenseLedger({ palette, currency, costs, ...period }: ExpenseLedgerProps) {
  const receipts = useBusinessReceipts();
  return (
    <>
      {receipts.files.length > 0 && (
        <Card palette={palette}>
          <SendingFiles
            palette={palette}
            sending={receipts}
            nameOf={({ to: { fields } }) =>
              `${fields.description} · ${formatCurrency(toCents(Number(fields.amount)), currency)}`
            }
          />
        </Card>
      )}
      <ReadSection palette={palette} read={useExpenses(period)}>
        {(ledger) => <Ledger palette={palette} ledger={ledger} currency={currency} costs={costs} />}
      </ReadSection>
    </>
  );
}

interface LedgerProps extends Pick<ExpenseLedgerProps, 'palette' | 'currency' | 'costs'> {
  ledger: ExpenseLedgerData;
}

function Ledger({ palette, ledger, currency, costs }: LedgerProps) {
  const t = useT();
  const { entries, people, totalCents } = ledger;
  const [typed, setTyped] = useState('');
  const search = useDebouncedSearch(typed).trim().toLowerCase();
  const nameOf = (entry: ExpenseEntry) => people.find(({ userId }) => userId === entry.incurredBy)?.name;
  const shown = entries.filter((entry) =>
    [entry.description, entry.category, nameOf(entry)].some((text) => text?.toLowerCase().includes(search)),
  );
  const onJobs = entries.reduce((sum, entry) => sum + (entry.kind === 'job' ? entry.amountCents : 0), 0);
  const totals = (
    <Card palette={palette}>
      <AmountRow palette={palette} currency={currency} label={t('mobile.ledger.onJobs')} cents={onJobs} />
      {costs && <SupplierBills palette={palette} currency={currency} costs={costs} />}
      <AmountRow
        palette={palette}
        currency={currency}
        label={t('mobile.ledger.everythingElse')}
        cents={totalCents - onJobs}
      />
      {costs && <LostTax palette={palette} currency={currency} costs={costs} />}
    </Card>
  );
  if (entries.length === 0) {
    return (
      <>
        {costs !== undefined && costs.totalCostCents > 0 && totals}
        <Notice palette={palette} title={t('mobile.ledger.empty')} body={t('mobile.ledger.emptyHint')} />
      </>
    );
  }
  return (
    <>
      {totals}
      <SearchBox
        palette={palette}
        value={typed}
        placeholder={t('mobile.ledger.searchPlaceholder')}
        onChange={setTyped}
      />
      {shown.length === 0 ? (
        <Notice palette={palette} title={t('common.lookup.empty')} body={t('mobile.ledger.noMatchHint')} />
      ) : (
        <Card palette={palette} rows>
          <PartOfList key={search} palette={palette} items={shown}>
            {(entry, isLast) => {
              const Row = entry.kind === 'job' ? JobExpenseRow : BusinessExpenseRow;
              return (
                <Row
                  key={`${entry.kind} ${entry.id}`}
                  palette={palette}
                  entry={entry}
                  person={nameOf(entry)}
                  currency={currency}
                  last={isLast}
                />
              );
            }}
          </PartOfList>
        </Card>
      )}
      {shown.some(({ kind }) => kind === 'business') && (
        <Text style={[type.caption, { paddingHorizontal: spacing.lg, color: palette.mutedForeground }]}>
          {t('mobile.ledger.holdHint')}
        </Text>
      )}
    </>
  );
}

interface ExpenseRowProps {
  palette: Palette;
  entry: ExpenseEntry;
  /** Who spent it, if they still work here. */
  person: Person['name'] | undefined;
  currency: string;
  last: boolean;
}

function useRowTexts({ entry, person, currency }: ExpenseRowProps) {
  const t = useT();
  const { amountCents, taxCents, taxReclaimable } = entry;
  const isRegistered = useBusinessTax().data?.registered ?? false;
  const amount = formatCurrency(amountCents, currency);
  const tax = formatCurrency(taxCents, currency);
  // Whatever its receipt says, only a business that is registered for tax gets any back.
  const isBack = taxReclaimable && isRegistered;
  const taxMeta = isBack ? 'mobile.ledger.taxMeta' : 'mobile.ledger.taxMetaNotReclaimable';
  return {
    title: entry.description,
    subtitle: [formatDate(entry.on, { year: 'never' }), person, categoryLabel(entry.category, t)]
      .filter(Boolean)
      .join(' · '),
    meta: taxCents > 0 ? t(taxMeta, { amount, tax }) : amount,
  };
}

function JobExpenseRow(props: ExpenseRowProps) {
  const { palette, entry, last } = props;
  const t = useT();
  const router = useRouter();
  const { jobId } = entry;
  return (
    <ListRow
      {...useRowTexts(props)}
      palette={palette}
      trailing={<Badge palette={palette} label={t('mobile.ledger.onAJob')} />}
      last={last}
      onPress={jobId ? () => router.navigate(`/job/${jobId}`) : undefined}
    />
  );
}

function BusinessExpenseRow(props: ExpenseRowProps) {
  const { palette, entry, currency, last } = props;
  const t = useT();
  const remove = useSubmit(useRemoveBusinessExpense(), {
    label: t('common.remove'),
    done: () => ({ title: t('mobile.ledger.removed'), variant: 'success' }),
    couldNot: t('mobile.ledger.removeError'),
  });
  const amount = formatCurrency(entry.amountCents, currency);
  return (
    <View style={{ opacity: remove.busy ? 0.5 : 1 }}>
      <ListRow
        {...useRowTexts(props)}
        palette={palette}
        last={last}
        onLongPress={() =>
          confirmDestructive({
            title: t('mobile.ledger.removeConfirm'),
            message: t('mobile.ledger.deleteBody', { description: entry.description, amount }),
            cancelLabel: t('maintenancePlans.agreement.keepIt'),
            confirmLabel: t('common.remove'),
            onConfirm: () => remove.send(entry.id),
          })
        }
      />
    </View>
  );
}
