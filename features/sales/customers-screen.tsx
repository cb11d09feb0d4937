import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { type ReadState, readProblem } from '@/data/read-problem';
import { useSession } from '@/data/session';
import { useSteadyRows } from '@/data/steady-rows';
import { useT } from '@/data/translation';
import {
  Button,
  describeError,
  EmptyState,
  ErrorText,
  Fab,
  List,
  ListControls,
  ListFooter,
  Loading,
  type Palette,
  spacing,
  useDebouncedSearch,
  usePalette,
  usePullToRefresh,
} from '@/ui';
import { CustomerRow } from './customer-row';
import { CUSTOMER_SORTS, useCustomers } from './customers';

/** The customers tab: whom the business works for, and the ways to reach them. */
export function CustomersScreen() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const canWrite = useSession().membership?.permissions.includes('customers:write') ?? false;

  const [search, setSearch] = useState('');
  const [sort, setSort] = useState<string>('recent');
  const settledSearch = useDebouncedSearch(search).trim();
  const customers = useCustomers(settledSearch, sort);
  const items = useSteadyRows(customers);
  const pull = usePullToRefresh(customers);

  const addCustomer = () => router.navigate('/customer/new');

  return (
    <View style={{ flex: 1, backgroundColor: palette.background }}>
      <ListControls
        palette={palette}
        search={search}
        onSearch={setSearch}
        placeholder={t('mobile.customerList.searchPlaceholder')}
        filters={[
          {
            label: t('mobile.priceBook.orderBy'),
            value: sort,
            options: CUSTOMER_SORTS.map(({ value, label }) => ({ value, label: t(label) })),
            onChange: setSort,
          },
        ]}
      />
      <List
        // Another list begins at its top.
        key={[settledSearch, sort].join()}
        palette={palette}
        style={{ opacity: customers.isLoading && items.length > 0 ? 0.6 : 1 }}
        fab={canWrite && items.length > 0}
        data={items}
        keyExtractor={(customer) => customer.id}
        renderItem={({ item, index }) => (
          <CustomerRow palette={palette} customer={item} last={index === items.length - 1} />
        )}
        onEndReached={customers.loadMore}
        {...pull}
        ListEmptyComponent={
          <NoCustomers
            palette={palette}
            customers={customers}
            search={settledSearch}
            onAdd={canWrite ? addCustomer : undefined}
          />
        }
        ListFooterComponent={
          <>
            <ListFooter
              palette={palette}
              loading={customers.isFetchingNextPage}
              count={items.length}
              exhausted={customers.exhausted}
              countOne="mobile.customers.countOne"
              countMany="mobile.customers.countMany"
            />
            {customers.error && items.length > 0 && (
              <View style={{ alignItems: 'center', padding: spacing.lg }}>
                <ErrorText palette={palette} message={describeError(customers.error)} />
              </View>
            )}
          </>
        }
      />
      {canWrite && <Fab palette={palette} label={t('customers.dialog.newCustomer')} onPress={addCustomer} />}
    </View>
  );
}

interface NoCustomersProps {
  palette: Palette;
  customers: ReadState;
  search: string;
  /** Absent for a member who may not add any. */
  onAdd: (() => void) | undefined;
}

/** Why the list is empty, or still is. */
function NoCustomers({ palette, customers, search, onAdd }: NoCustomersProps) {
  const t = useT();
  const problem = readProblem(customers);
  if (problem) {
    return (
      <EmptyState
        palette={palette}
        title={t('mobile.customerList.loadError')}
        body={describeError(problem)}
      />
    );
  }
  if (customers.isPending) return <Loading palette={palette} />;
  if (search !== '') {
    return (
      <EmptyState
        palette={palette}
        title={t('mobile.money.noMatch')}
        body={t('mobile.customerList.noMatchBody', { search })}
      />
    );
  }
  return (
    <EmptyState
      palette={palette}
      title={t('mobile.customerList.empty')}
      body={t('mobile.customerList.emptyHint')}
      action={onAdd && <Button palette={palette} label={t('mobile.customerList.add')} onPress={onAdd} />}
    />
  );
}
