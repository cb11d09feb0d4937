import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { ListPage, PermittedScreen, useListView, usePalette } from '@/ui';
import { CustomerRow } from './customer-row';
import { CUSTOMER_SORTS, useCustomers } from './customers';

/** The customers tab: whom the business works for, and the ways to reach them. */
export const CustomersScreen = () => (
  <PermittedScreen permission="customers:read">
    <Customers />
  </PermittedScreen>
);

function Customers() {
  const palette = usePalette();
  const t = useT();
  const view = useListView('recent');
  const customers = useCustomers(view.search, view.sort);
  const canWrite = useMay('customers:write');
  return (
    <ListPage
      palette={palette}
      view={view}
      read={customers}
      row={(customer, isLast) => <CustomerRow palette={palette} customer={customer} last={isLast} />}
      searchPlaceholder={t('mobile.customerList.searchPlaceholder')}
      sorts={CUSTOMER_SORTS}
      countOne="mobile.customers.countOne"
      countMany="mobile.customers.countMany"
      couldNotLoad={t('mobile.customerList.loadError')}
      noMatch={t('mobile.customerList.noMatchBody', { search: view.search })}
      empty={{ title: t('mobile.customerList.empty'), body: t('mobile.customerList.emptyHint') }}
      add={
        canWrite && {
          href: '/customer/new',
          label: t('customers.dialog.newCustomer'),
          invitation: t('mobile.customerList.add'),
        }
      }
    />
  );
}
