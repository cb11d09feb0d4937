import { Text } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { inEnglish, useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { useMoneySince } from '@/features/sales/documents/documents';
import { addMonths, roundHalfUp, startOfMonth, startOfZonedDay } from '@/rules';
import {
  Card,
  DetailRow,
  formatCurrency,
  formatPercent,
  Meter,
  type Palette,
  PermittedScreen,
  ReadPage,
  ReadSection,
  RefreshControl,
  Screen,
  tintOn,
  type,
  usePullToRefresh,
  useToday,
} from '@/ui';
import { Figure } from '../figure';
import { OnBusinessClock } from '../on-business-clock';
import { useCollected } from './collected';
import { datedIn, type ReportSummary, summarise } from './summary';

/** The reports tab: what the month has brought so far, who owes the business, and how estimates go down. */
export function ReportsScreen() {
  const t = useT();
  return (
    <PermittedScreen permission="reports:read" refusal={t('mobile.accounting.notYourCallBody')}>
      <OnBusinessClock couldNotLoad={t('mobile.reports.loadError')}>
        {(page) => <Reports {...page} />}
      </OnBusinessClock>
    </PermittedScreen>
  );
}

function Reports({ palette, zone }: { palette: Palette; zone: string }) {
  const t = useT();
  const readsEstimates = useMay('estimates:read');
  const today = useToday(zone);
  const invoices = useMoneySince('invoice', startOfZonedDay(addMonths(today, -1), zone));
  const collected = useCollected(today, zone);
  const estimates = useMoneySince('estimate', startOfZonedDay(startOfMonth(today), zone), {
    enabled: readsEstimates,
  });
  const pull = usePullToRefresh({
    isRefetching: invoices.isRefetching || collected.isRefetching || estimates.isRefetching,
    refetch: () =>
      Promise.all([invoices.refetch(), collected.refetch(), readsEstimates && estimates.refetch()]),
  });
  return (
    <ReadPage palette={palette} read={invoices} couldNotLoad={t('mobile.reports.loadError')}>
      {(raised) => {
        const summary = summarise(datedIn(zone, raised), datedIn(zone, estimates.data), today);
        return (
          <Screen palette={palette} scroll refreshControl={<RefreshControl palette={palette} {...pull} />}>
            <ThisMonth palette={palette} summary={summary} collected={collected} />
            <OwedToYou palette={palette} summary={summary} />
            <Debtors palette={palette} summary={summary} />
            {readsEstimates && (
              <Card palette={palette} title={t('nav.estimates')}>
                <ReadSection palette={palette} read={estimates}>
                  {() => <Estimates palette={palette} summary={summary} />}
                </ReadSection>
              </Card>
            )}
            <Footnote palette={palette} />
          </Screen>
        );
      }}
    </ReadPage>
  );
}

interface SummaryProps {
  palette: Palette;
  summary: ReportSummary;
}

function useMoneyText() {
  const currency = useCurrency();
  return (cents: number) => formatCurrency(cents, currency);
}

/** "3 · £120.00", or that there is none. */
function useCountText() {
  const t = useT();
  const money = useMoneyText();
  return (count: number, cents: number) =>
    count === 0 ? t('accounting.expenses.none') : `${count} · ${money(cents)}`;
}

interface ThisMonthProps extends SummaryProps {
  collected: ReturnType<typeof useCollected>;
}

function ThisMonth({ palette, summary, collected }: ThisMonthProps) {
  const t = useT();
  const money = useMoneyText();
  const { invoicedThisMonth, invoicesThisMonth } = summary;
  const { thisMonthCents = 0, lastMonthCents = 0 } = collected.data ?? {};
  const isBehind = lastMonthCents > 0 && thisMonthCents < lastMonthCents;
  const average = roundHalfUp(invoicedThisMonth / invoicesThisMonth);
  return (
    <Card
      palette={palette}
      title={t('reports.datePresets.thisMonth')}
      tone={isBehind ? 'warn' : thisMonthCents > 0 ? 'good' : 'default'}
    >
      <ReadSection palette={palette} read={collected}>
        {() => (
          <>
            <Figure
              palette={palette}
              label={t('mobile.member.basisCollected')}
              value={money(thisMonthCents)}
            />
            <Comparison palette={palette} thisMonth={thisMonthCents} lastMonth={lastMonthCents} />
          </>
        )}
      </ReadSection>
      <DetailRow
        numeric
        palette={palette}
        label={t('jobs.paymentSchedule.invoiced')}
        value={money(invoicedThisMonth)}
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('settings.notifications.digest.sections.invoices_raised')}
        value={String(invoicesThisMonth)}
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('mobile.reports.averageInvoice')}
        value={invoicesThisMonth === 0 ? '—' : money(average)}
      />
    </Card>
  );
}

interface ComparisonProps {
  palette: Palette;
  thisMonth: number;
  lastMonth: number;
}

function Comparison({ palette, thisMonth, lastMonth }: ComparisonProps) {
  const t = useT();
  const money = useMoneyText();
  const difference = thisMonth - lastMonth;
  const isUp = difference >= 0;
  const values = {
    difference: money(Math.abs(difference)),
    percent: Math.abs(roundHalfUp((difference / lastMonth) * 100)),
    lastMonth: money(lastMonth),
  };
  const [text, color] =
    lastMonth === 0
      ? [t('mobile.reports.nothingToCompare'), palette.mutedForeground]
      : isUp
        ? [t('mobile.reports.upOnLastMonth', values), tintOn(palette, palette.success)]
        : [t('mobile.reports.downOnLastMonth', values), tintOn(palette, palette.destructive)];
  return <Text style={[type.caption, { textAlign: 'center', color }]}>{text}</Text>;
}

function OwedToYou({ palette, summary }: SummaryProps) {
  const t = useT();
  const money = useMoneyText();
  const counted = useCountText();
  const { outstanding, overdueCount, overdueCents, oldestOverdueDays } = summary;
  return (
    <Card
      palette={palette}
      title={t('mobile.reports.owedToYou')}
      tone={overdueCents > 0 ? 'bad' : outstanding > 0 ? 'warn' : 'default'}
    >
      <Figure
        palette={palette}
        label={t('settings.notifications.digest.sections.outstanding')}
        value={money(outstanding)}
        tone={outstanding > 0 ? palette.foreground : palette.mutedForeground}
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('invoices.stats.overdue')}
        value={counted(overdueCount, overdueCents)}
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('mobile.reports.oldestOverdue')}
        value={
          oldestOverdueDays === null
            ? '—'
            : t('mobile.reports.oldestOverdueDays', { count: oldestOverdueDays })
        }
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('documents.portal.notYetDue')}
        value={money(Math.max(outstanding - overdueCents, 0))}
      />
    </Card>
  );
}

function Debtors({ palette, summary: { topDebtors } }: SummaryProps) {
  const t = useT();
  const money = useMoneyText();
  if (topDebtors.length === 0) return null;
  return (
    <Card palette={palette} title={t('mobile.reports.whoOwesMost')}>
      {topDebtors.map(({ name, cents }) => (
        <DetailRow
          numeric
          key={name}
          palette={palette}
          label={name === 'reports.unknownCustomer' ? t(name) : name}
          value={money(cents)}
        />
      ))}
    </Card>
  );
}

function Estimates({ palette, summary }: SummaryProps) {
  const t = useT();
  const counted = useCountText();
  const { approvedThisMonth, decidedThisMonth } = summary;
  const percent = roundHalfUp((approvedThisMonth / decidedThisMonth) * 100);
  const won = t('mobile.reports.won');
  return (
    <>
      <DetailRow
        numeric
        palette={palette}
        label={t('estimates.stats.open')}
        value={counted(summary.openEstimates, summary.openEstimateCents)}
      />
      <DetailRow
        numeric
        palette={palette}
        label={t('mobile.reports.approvedThisMonth')}
        value={counted(approvedThisMonth, summary.approvedThisMonthCents)}
      />
      <DetailRow
        numeric
        palette={palette}
        label={won}
        value={
          decidedThisMonth === 0
            ? t('mobile.reports.nothingDecided')
            : // The text is made for amounts: other languages would say "of the sum".
              inEnglish(
                t('documents.portal.depositPercentOf', { percent, amount: decidedThisMonth }),
                `${formatPercent(percent)} (${decidedThisMonth})`,
              )
        }
      />
      {decidedThisMonth > 0 && (
        <Meter
          palette={palette}
          percent={percent}
          name={won}
          tone={approvedThisMonth * 2 >= decidedThisMonth ? 'good' : 'warn'}
        />
      )}
    </>
  );
}

const FOOTNOTE =
  'Month to date on the business’s own clock, matching the dashboard. The full report suite — filters, groupings and exports — stays on the web app.';

function Footnote({ palette }: { palette: Palette }) {
  const text = inEnglish(FOOTNOTE, '');
  return text && <Text style={[type.caption, { color: palette.mutedForeground }]}>{text}</Text>;
}
