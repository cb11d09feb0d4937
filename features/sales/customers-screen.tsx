import { useRouter } from 'expo-router';
import { useState } from 'react';
import { View } from 'react-native';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import {
  Button,
  EmptyState,
  Fab,
  ListControls,
  PagedList,
  type Palette,
  useDebouncedSearch,
  usePalette,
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
      <PagedList
        palette={palette}
        read={customers}
        filter={[settledSearch, sort].join()}
        row={(customer, isLast) => <CustomerRow palette={palette} customer={customer} last={isLast} />}
        countOne="mobile.customers.countOne"
        countMany="mobile.customers.countMany"
        couldNotLoad={t('mobile.customerList.loadError')}
        empty={
          <NoCustomers palette={palette} search={settledSearch} onAdd={canWrite ? addCustomer : undefined} />
        }
        fab={canWrite}
      />
      {canWrite && <Fab palette={palette} label={t('customers.dialog.newCustomer')} onPress={addCustomer} />}
    </View>
  );
}

interface NoCustomersProps {
  palette: Palette;
  search: string;
  /** Absent for a member who may not add any. */
  onAdd: (() => void) | undefined;
}

/** Why the list is empty. */
function NoCustomers({ palette, search, onAdd }: NoCustomersProps) {
  const t = useT();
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
