import { useRouter } from 'expo-router';
import type { ComponentType } from 'react';
import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { CustomerEquipment } from '@/features/stock/equipment/customer-equipment';
import {
  Action,
  ActionRow,
  Badge,
  Card,
  DeleteButton,
  DetailRow,
  formatDate,
  NotesCard,
  type Palette,
  RecordHeader,
  RecordPage,
  RecordScreen,
  StillReading,
  spacing,
  type,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { ContactAction, EmailAction } from './contact-action';
import { CustomerAddresses } from './customer-addresses';
import { type CustomerDetail, useCustomer, useDeleteCustomer } from './customer-record';
import { type CustomerContact, useListedCustomer } from './customers';
import { CustomerPlans } from './plans/customer-plans';
import { shortAddress } from './property-address';

/** Everything that the business knows of one customer. */
export function CustomerScreen() {
  const t = useT();
  return (
    <RecordScreen title={t('common.lookup.kinds.customer')} permission="customers:read" page={Customer} />
  );
}

function Customer({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const canWrite = useMay('customers:write');
  const customer = useCustomer(id);
  const listed = useListedCustomer(id);

  const record = customer.data ?? undefined;
  const contact: CustomerContact | null | undefined = customer.data === undefined ? listed : customer.data;
  return (
    <>
      <RecordHeader
        title={contact?.fullName || t('common.lookup.kinds.customer')}
        edit={
          record && canWrite && { label: t('mobile.customer.editThisCustomer'), href: `/customer/edit/${id}` }
        }
      />
      <RecordPage
        palette={palette}
        read={{ ...customer, data: contact }}
        couldNotLoad={t('mobile.customer.couldNotLoad')}
        missing={{ title: t('mobile.customer.notHere'), body: t('mobile.customer.notHereBody') }}
      >
        {(known) => (
          <>
            <ContactActions palette={palette} contact={known} />
            <ContactDetails palette={palette} contact={known} since={record?.createdAt} />
            {record ? (
              <CustomerPage palette={palette} customer={record} canWrite={canWrite} />
            ) : (
              <KnownAddress palette={palette} contact={known} />
            )}
            <StillReading palette={palette} read={customer} />
          </>
        )}
      </RecordPage>
    </>
  );
}

interface ContactProps {
  contact: CustomerContact;
  palette: Palette;
}

function ContactActions({ contact, palette }: ContactProps) {
  const t = useT();
  const router = useRouter();
  const { id, fullName, phone, email } = contact;
  return (
    <ActionRow pairs>
      <ContactAction palette={palette} way="call" to={phone} />
      <Action
        palette={palette}
        icon="chatbubble-outline"
        label={t('mobile.job.message')}
        onPress={() =>
          router.navigate({ pathname: '/customer/messages/[id]', params: { id, name: fullName } })
        }
      />
      <EmailAction
        palette={palette}
        to={email}
        form={{ pathname: '/email/new', params: { customerId: id, customerName: fullName } }}
      />
      <ContactAction palette={palette} way="navigateTo" to={shortAddress(contact.primaryAddress)} />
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

/** Stands in for the customer's addresses until their record has been read. */
function KnownAddress({ contact, palette }: ContactProps) {
  const t = useT();
  const address = shortAddress(contact.primaryAddress);
  return (
    address && (
      <Card palette={palette} title={t('common.address')}>
        <Text style={[type.body, { color: palette.foreground }]}>{address}</Text>
      </Card>
    )
  );
}

interface CustomerSectionProps {
  customer: CustomerDetail;
  canWrite: boolean;
  palette: Palette;
}

/** What is filed with a customer, in the order of the page. */
const SECTIONS: { name: string; Content: ComponentType<CustomerSectionProps> }[] = [
  { name: 'tags', Content: Tags },
  { name: 'addresses', Content: CustomerAddresses },
  { name: 'equipment', Content: CustomerEquipment },
  { name: 'maintenance plans', Content: CustomerPlans },
];

function CustomerPage({ customer, canWrite, palette }: CustomerSectionProps) {
  return (
    <>
      {SECTIONS.map(({ name, Content }) => (
        <Content key={name} palette={palette} customer={customer} canWrite={canWrite} />
      ))}
      <NotesCard palette={palette} notes={customer.notes} />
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

function DeleteCustomer({ customer, palette }: Omit<CustomerSectionProps, 'canWrite'>) {
  const t = useT();
  const goBack = useWayBack('/customers');
  const name = customer.fullName;
  const remove = useSubmit(useDeleteCustomer(customer.id), {
    label: t('customers.detail.dangerZone.deleteButton'),
    leave: goBack,
    done: () => ({ title: t('mobile.act.deletedName', { name }), variant: 'success' }),
    couldNot: t('mobile.customer.couldNotDelete'),
  });
  return (
    <DeleteButton
      palette={palette}
      submit={remove}
      question={{
        title: t('mobile.act.deleteNameConfirm', { name }),
        message: t('mobile.customer.deleteWarn'),
        cancelLabel: t('mobile.customer.keepThem'),
      }}
    />
  );
}
