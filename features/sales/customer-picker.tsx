import { useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSteadyRows } from '@/data/reading/steady-rows';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  EmptyState,
  FieldButton,
  Icon,
  List,
  ListRow,
  type Palette,
  ReadInstead,
  SearchBox,
  Sheet,
  spacing,
  Touch,
  tintOn,
  touch,
  type,
} from '@/ui';
import { type CustomerChoice, useAddCustomer } from './add-customer';
import { useNameOnFile } from './customer-record';
import { useCustomers } from './customers';
import { shortAddress } from './property-address';

export type { CustomerChoice };

interface CustomerPickerProps {
  palette: Palette;
  value: CustomerChoice | null;
  onChange: (customer: CustomerChoice) => void;
}

/** A field that asks for one of the business's customers. */
export function CustomerPicker({ palette, value, onChange }: CustomerPickerProps) {
  const t = useT();
  const [open, setOpen] = useState(false);
  const choose = t('mobile.customerPicker.choose');
  const name = useNameOnFile(value?.id ?? '', value?.fullName ?? choose);
  return (
    <>
      <FieldButton
        palette={palette}
        text={name}
        placeholder={!value}
        end={<Icon name="chevron-down" size={20} color={palette.mutedForeground} />}
        spoken={value ? t('mobile.customerPicker.changeA11y', { name }) : choose}
        onPress={() => setOpen(true)}
      />
      <CustomerSheet
        palette={palette}
        open={open}
        onClose={() => setOpen(false)}
        onPick={(customer) => {
          onChange(customer);
          setOpen(false);
        }}
      />
    </>
  );
}

interface CustomerSheetProps {
  palette: Palette;
  open: boolean;
  onClose: () => void;
  onPick: (customer: CustomerChoice) => void;
}

/** Stands beside its field also while closed: the first customers are there when it opens. */
function CustomerSheet({ palette, open, onClose, onPick }: CustomerSheetProps) {
  const t = useT();
  const { height } = useWindowDimensions();
  const [search, setSearch] = useState('');
  const customers = useCustomers(search);
  const items = useSteadyRows(customers);
  const openForm = useAddCustomer(onPick);
  const canAdd = useMay('customers:write');

  const addCustomer = () => {
    // Whoever is new stands first in the whole list.
    setSearch('');
    onClose();
    openForm();
  };

  return (
    <Sheet visible={open} palette={palette} label={t('mobile.customerPicker.choose')} onClose={onClose}>
      {/* As tall as the sheet may be, so that it doesn't jump while the list changes with the search. */}
      <View style={{ height, flexShrink: 1, marginHorizontal: -spacing.lg, marginBottom: -spacing.lg }}>
        <SearchBox
          palette={palette}
          value={search}
          placeholder={t('mobile.customerList.searchPlaceholder')}
          autoFocus
          onChange={setSearch}
          style={{ marginHorizontal: spacing.lg, marginBottom: spacing.sm }}
        />
        <List
          palette={palette}
          data={items}
          keyExtractor={(customer) => customer.id}
          onEndReached={customers.loadMore}
          ListHeaderComponent={canAdd ? <AddCustomer palette={palette} onPress={addCustomer} /> : undefined}
          renderItem={({ item, index }) => (
            <ListRow
              palette={palette}
              title={item.fullName}
              subtitle={shortAddress(item.primaryAddress) ?? item.phone}
              last={index === items.length - 1}
              onPress={() => onPick({ id: item.id, fullName: item.fullName })}
            />
          )}
          ListEmptyComponent={
            <ReadInstead palette={palette} read={customers} couldNotLoad={t('mobile.customerList.loadError')}>
              <EmptyState
                palette={palette}
                title={t('mobile.money.noMatch')}
                body={t(search ? 'mobile.customerPicker.noMatchHint' : 'mobile.customerPicker.emptyHint')}
              />
            </ReadInstead>
          }
        />
      </View>
    </Sheet>
  );
}

interface AddCustomerProps {
  palette: Palette;
  onPress: () => void;
}

/** For a caller who isn't on file yet. */
function AddCustomer({ palette, onPress }: AddCustomerProps) {
  const t = useT();
  const tint = tintOn(palette, palette.primary);
  return (
    <Touch
      onPress={onPress}
      style={({ pressed }) => [
        styles.add,
        { borderBottomColor: palette.border },
        pressed && { backgroundColor: palette.muted },
      ]}
    >
      <Icon name="add-circle-outline" size={22} color={tint} />
      <Text style={[type.heading, { flex: 1, color: tint }]}>{t('mobile.customerList.add')}</Text>
    </Touch>
  );
}

const styles = StyleSheet.create({
  add: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: touch.min,
    paddingHorizontal: spacing.lg,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
});
