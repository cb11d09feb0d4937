import { Stack, useLocalSearchParams } from 'expo-router';
import type { ComponentType } from 'react';
import { Text, View } from 'react-native';
import { readProblem } from '@/data/read-problem';
import { useSession } from '@/data/session';
import { useT } from '@/data/translation';
import { HeaderButton } from '@/shell/header-tools';
import { useWayBack } from '@/shell/way-back';
import {
  Action,
  ActionRow,
  Badge,
  Button,
  Card,
  confirmDestructive,
  DetailRow,
  describeError,
  ErrorText,
  formatDate,
  Loading,
  MissingRecord,
  type Palette,
  RefreshControl,
  Screen,
  spacing,
  touch,
  type,
  usePalette,
  usePullToRefresh,
  useToast,
} from '@/ui';
import { useContactLinks } from './contact-links';
import { CustomerAddresses } from './customer-addresses';
import { type CustomerDetail, useCustomer, useDeleteCustomer } from './customer-record';
import { type CustomerContact, useListedCustomer } from './customers';
import { shortAddress } from './property-address';

/** Everything that the business knows of one customer. */
export function CustomerScreen() {
  const palette = usePalette();
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  const canWrite = useSession().membership?.permissions.includes('customers:write') ?? false;
  const customer = useCustomer(id);
  const listed = useListedCustomer(id);
  const pull = usePullToRefresh(customer);

  const record = customer.data ?? undefined;
  // What the phone knows of them stays in sight, unless the service says that there is no such customer.
  const contact = customer.data === null ? undefined : (record ?? listed);
  const problem = readProblem(customer);
  return (
    <>
      <Stack.Screen
        options={{
          headerShown: true,
          title: contact?.fullName || t('common.lookup.kinds.customer'),
          headerRight: () =>
            record &&
            canWrite && (
              <HeaderButton
                icon="create-outline"
                label={t('mobile.customer.editThisCustomer')}
                href={`/customer/edit/${id}`}
                color={palette.foreground}
              />
            ),
        }}
      />
      {contact ? (
        <Screen palette={palette} scroll refreshControl={<RefreshControl palette={palette} {...pull} />}>
          <ContactActions palette={palette} contact={contact} />
          <ContactDetails palette={palette} contact={contact} since={record?.createdAt} />
          {record ? (
            <CustomerPage palette={palette} customer={record} canWrite={canWrite} />
          ) : (
            <RestOfPage palette={palette} contact={contact} problem={problem} />
          )}
        </Screen>
      ) : (
        <MissingRecord
          palette={palette}
          read={customer}
          couldNotLoad={t('mobile.customer.couldNotLoad')}
          notHere={t('mobile.customer.notHere')}
          notHereBody={t('mobile.customer.notHereBody')}
        />
      )}
    </>
  );
}

interface ContactProps {
  contact: CustomerContact;
  palette: Palette;
}

function ContactActions({ contact, palette }: ContactProps) {
  const t = useT();
  const { call, navigateTo } = useContactLinks();
  const { phone } = contact;
  const address = shortAddress(contact.primaryAddress);
  return (
    <ActionRow>
      <Action
        palette={palette}
        icon="call-outline"
        label={t('dashboard.call')}
        disabled={!phone}
        onPress={() => phone && call(phone)}
      />
      <Action
        palette={palette}
        icon="navigate-outline"
        label={t('mobile.job.navigate')}
        disabled={!address}
        onPress={() => address && navigateTo(address)}
      />
    </ActionRow>
  );
}

function ContactDetails({ contact, since, palette }: ContactProps & { since: string | undefined }) {
  const t = useT();
  const none = t('mobile.customer.noneOnFile');
  return (
    <Card palette={palette} title={t('mobile.customer.details')}>
      <DetailRow palette={palette} label={t('common.phone')} value={contact.phone || none} numeric />
      <DetailRow palette={palette} label={t('common.email')} value={contact.email || none} />
      {since && (
        <DetailRow
          palette={palette}
          label={t('mobile.customer.customerSince')}
          value={formatDate(since, { year: 'always' })}
        />
      )}
    </Card>
  );
}

/** Stands below the contact details while the record is on its way, or can't be read. */
function RestOfPage({ contact, problem, palette }: ContactProps & { problem: Error | null }) {
  const t = useT();
  const address = shortAddress(contact.primaryAddress);
  return (
    <>
      {address && (
        <Card palette={palette} title={t('common.address')}>
          <Text style={[type.body, { color: palette.foreground }]}>{address}</Text>
        </Card>
      )}
      {problem ? (
        <ErrorText palette={palette} message={describeError(problem)} />
      ) : (
        <View style={{ height: touch.min }}>
          <Loading palette={palette} />
        </View>
      )}
    </>
  );
}

interface CustomerSectionProps {
  customer: CustomerDetail;
  canWrite: boolean;
  palette: Palette;
}

/** What is filed with a customer, in the order of the page; a section without a component shows nothing yet. */
const SECTIONS: { name: string; Content?: ComponentType<CustomerSectionProps> }[] = [
  { name: 'tags', Content: Tags },
  { name: 'addresses', Content: CustomerAddresses },
  { name: 'equipment' },
  { name: 'maintenance plans' },
  { name: 'notes', Content: Notes },
];

function CustomerPage({ customer, canWrite, palette }: CustomerSectionProps) {
  return (
    <>
      {SECTIONS.map(
        ({ name, Content }) =>
          Content && <Content key={name} palette={palette} customer={customer} canWrite={canWrite} />,
      )}
      {canWrite && <DeleteCustomer palette={palette} customer={customer} />}
    </>
  );
}

function Tags({ customer, palette }: CustomerSectionProps) {
  const t = useT();
  if (customer.tags.length === 0) return null;
  return (
    <Card palette={palette} title={t('customers.table.tags')}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm }}>
        {[...new Set(customer.tags)].map((tag) => (
          <Badge key={tag} palette={palette} label={tag} />
        ))}
      </View>
    </Card>
  );
}

function Notes({ customer, palette }: CustomerSectionProps) {
  const t = useT();
  if (!customer.notes?.trim()) return null;
  return (
    <Card palette={palette} title={t('common.notes')}>
      <Text selectable style={[type.body, { color: palette.foreground }]}>
        {customer.notes}
      </Text>
    </Card>
  );
}

function DeleteCustomer({ customer, palette }: Omit<CustomerSectionProps, 'canWrite'>) {
  const t = useT();
  const { showToast } = useToast();
  const goBack = useWayBack('/customers');
  const deletion = useDeleteCustomer(customer.id);
  const name = customer.fullName;

  const remove = () =>
    deletion.mutate(undefined, {
      onSuccess: () => {
        goBack();
        showToast({ title: t('mobile.act.deletedName', { name }), variant: 'success' });
      },
      onError: (error) =>
        showToast({
          title: t('mobile.customer.couldNotDelete'),
          description: describeError(error),
          variant: 'error',
        }),
    });
  return (
    <Button
      variant="danger"
      palette={palette}
      label={t('customers.detail.dangerZone.deleteButton')}
      busy={deletion.isPending}
      onPress={() =>
        confirmDestructive({
          title: t('mobile.act.deleteNameConfirm', { name }),
          message: t('mobile.customer.deleteWarn'),
          cancelLabel: t('mobile.customer.keepThem'),
          onConfirm: remove,
        })
      }
    />
  );
}
