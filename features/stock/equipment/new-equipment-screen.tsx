import { useLocalSearchParams, useRouter } from 'expo-router';
import { useT } from '@/data/translation';
import {
  FormScreen,
  NoticeScreen,
  PermittedScreen,
  SubmitFooter,
  useEdits,
  usePalette,
  useSubmit,
} from '@/ui';
import { useCreateEquipment } from './equipment';
import { EquipmentFields, equipmentInput, equipmentTexts } from './equipment-fields';

export function NewEquipmentScreen() {
  const t = useT();
  const palette = usePalette();
  const { customerId } = useLocalSearchParams<{ customerId?: string }>();
  return (
    <PermittedScreen
      title={t('customers.detail.equipment.addButton')}
      permission="customers:write"
      refusal={t('mobile.assetEdit.noPermission')}
    >
      {customerId ? (
        <NewEquipment key={customerId} customerId={customerId} />
      ) : (
        <NoticeScreen
          palette={palette}
          title={t('mobile.assetNew.noCustomer')}
          body={t('mobile.assetNew.noCustomerHint')}
        />
      )}
    </PermittedScreen>
  );
}

function NewEquipment({ customerId }: { customerId: string }) {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const add = useSubmit(useCreateEquipment(customerId), {
    label: t('customers.detail.equipment.addButton'),
    leave: ({ id }) => router.replace(`/asset/${id}`),
    done: (_answer, { name }) => ({
      title: t('mobile.assetNew.added', { name }),
      description: t('mobile.assetNew.stickerReady'),
      variant: 'success',
    }),
  });
  const form = useEdits(equipmentTexts(), add);
  return (
    <FormScreen
      palette={palette}
      footer={<SubmitFooter palette={palette} submit={add} input={equipmentInput(form.fields)} />}
    >
      <EquipmentFields palette={palette} form={form} autoFocus />
    </FormScreen>
  );
}
