import { useQueryClient } from '@tanstack/react-query';
import { useRouter } from 'expo-router';
import { useState } from 'react';
import { Text, View } from 'react-native';
import { useCurrency } from '@/data/business-settings';
import { readProblem } from '@/data/reading/read-problem';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { addMonths, calendarMonth, formatMonthLabel, zonedToday } from '@/rules';
import {
  Fab,
  formatCurrency,
  IconButton,
  type Palette,
  PermittedScreen,
  ReadFrame,
  ReadInstead,
  RefreshControl,
  Screen,
  Segmented,
  spacing,
  type,
  usePullToRefresh,
  useReadWhenShown,
} from '@/ui';
import { ExpenseLedger } from '../expenses/expense-ledger';
import { OnBusinessClock } from '../on-business-clock';
import { type AccountingOverview, useAccounting } from './accounting';
import { LabourTab } from './labour-tab';
import { ProfitTab } from './profit-tab';
import { VatTab } from './vat-tab';

/** The business's books, month by month. */
export function AccountingScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('nav.accounting')}
      permission="reports:read"
      refusal={t('mobile.accounting.notYourCallBody')}
    >
      <OnBusinessClock couldNotLoad={t('mobile.accounting.loadError')}>
        {(page) => <Accounts {...page} />}
      </OnBusinessClock>
    </PermittedScreen>
  );
}

type Tab = 'profit' | 'spend' | 'vat' | 'labour';

const TABS: { value: Tab; label: MessageKey }[] = [
  { value: 'profit', label: 'mobile.accounting.tabs.profit' },
  { value: 'spend', label: 'mobile.accounting.tabs.spend' },
  { value: 'vat', label: 'accounting.tabs.vat' },
  { value: 'labour', label: 'accounting.tabs.labour' },
];

const HEADLINES: Record<Tab, (overview: AccountingOverview) => number> = {
  profit: ({ profit }) => profit.profitCents,
  spend: ({ costs }) => costs.totalCostCents,
  vat: ({ vat }) => vat.netCents,
  labour: ({ labour }) => labour.totalCostCents,
};

function Accounts({ palette, zone }: { palette: Palette; zone: string }) {
  const t = useT();
  const router = useRouter();
  const currency = useCurrency();
  const [tab, setTab] = useState<Tab>('profit');
  const [month, setMonth] = useState(() => calendarMonth(zonedToday(zone)));
  const accounts = useAccounting(month);
  const client = useQueryClient();
  const pull = usePullToRefresh({
    ...accounts,
    refetch: () => Promise.all([accounts.refetch(), client.invalidateQueries({ queryKey: ['expenses'] })]),
  });
  useReadWhenShown(accounts);
  const overview = accounts.data;
  const isSpend = tab === 'spend';
  return (
    <ReadFrame
      palette={palette}
      problem={overview || isSpend ? readProblem(accounts) : null}
      refetch={accounts.refetch}
    >
      <Screen
        palette={palette}
        scroll
        fab={isSpend}
        refreshControl={<RefreshControl palette={palette} {...pull} />}
      >
        <View style={{ alignItems: 'center' }}>
          <MonthSwitch
            palette={palette}
            month={month.from}
            onChange={(day) => setMonth(calendarMonth(day))}
          />
          <Text style={[type.display, { fontVariant: ['tabular-nums'], color: palette.foreground }]}>
            {overview ? formatCurrency(HEADLINES[tab](overview), currency) : '—'}
          </Text>
        </View>
        <Segmented
          palette={palette}
          value={tab}
          options={TABS.map(({ value, label }) => ({ value, label: t(label) }))}
          onChange={setTab}
        />
        {isSpend ? (
          <ExpenseLedger
            key={month.from}
            palette={palette}
            {...month}
            timezone={zone}
            currency={currency}
            costs={overview?.costs}
          />
        ) : overview ? (
          <Figures tab={tab} palette={palette} overview={overview} currency={currency} />
        ) : (
          <View style={{ minHeight: 200 }}>
            <ReadInstead palette={palette} read={accounts} couldNotLoad={t('mobile.accounting.loadError')}>
              {null}
            </ReadInstead>
          </View>
        )}
      </Screen>
      {isSpend && (
        <Fab
          palette={palette}
          label={t('mobile.accounting.addExpense')}
          onPress={() => router.navigate('/expense/new')}
        />
      )}
    </ReadFrame>
  );
}

interface FiguresProps {
  tab: Exclude<Tab, 'spend'>;
  palette: Palette;
  overview: AccountingOverview;
  currency: string;
}

function Figures({ tab, ...figures }: FiguresProps) {
  switch (tab) {
    case 'profit':
      return <ProfitTab {...figures} />;
    case 'vat':
      return <VatTab {...figures} />;
    case 'labour':
      return <LabourTab {...figures} />;
  }
}

interface MonthSwitchProps {
  palette: Palette;
  /** Any day of it. */
  month: string;
  onChange: (month: string) => void;
}

function MonthSwitch({ palette, month, onChange }: MonthSwitchProps) {
  const t = useT();
  const { language } = useSession();
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing.sm, alignSelf: 'stretch' }}>
      <IconButton
        palette={palette}
        icon="chevron-back"
        label={t('mobile.accounting.monthBefore')}
        onPress={() => onChange(addMonths(month, -1))}
      />
      <Text
        accessibilityLiveRegion="polite"
        style={[type.heading, { flex: 1, textAlign: 'center', color: palette.foreground }]}
      >
        {formatMonthLabel(month, language)}
      </Text>
      <IconButton
        palette={palette}
        icon="chevron-forward"
        label={t('mobile.accounting.monthAfter')}
        onPress={() => onChange(addMonths(month, 1))}
      />
    </View>
  );
}
