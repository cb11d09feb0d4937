import { useT } from '@/data/translation';
import {
  type EditFormProps,
  EditPage,
  FormScreen,
  SubmitFooter,
  useEdits,
  useSubmit,
  useWayBack,
} from '@/ui';
import { EquipmentQrCard } from '../stickers/equipment-qr-card';
import { type EquipmentDetail, equipmentRecord, useUpdateEquipment } from './equipment';
import { EquipmentFields, equipmentInput, equipmentTexts } from './equipment-fields';

export function EditEquipmentScreen() {
  const t = useT();
  return (
    <EditPage
      title={t('mobile.assetEdit.title')}
      permission="customers:write"
      refusal={t('mobile.assetEdit.noPermission')}
      record={equipmentRecord}
      couldNotLoad={t('mobile.asset.loadError')}
      missing={{ title: t('mobile.asset.notHere'), body: t('mobile.asset.maybeDeleted') }}
      form={EquipmentForm}
    />
  );
}

function EquipmentForm({ palette, record: piece }: EditFormProps<EquipmentDetail>) {
  const t = useT();
  const goBack = useWayBack(`/asset/${piece.id}`);
  const save = useSubmit(useUpdateEquipment(piece.id), {
    label: t('jobs.saveChanges'),
    leave: goBack,
    done: (_answer, { name }) => ({
      title: t('mobile.assetEdit.updated'),
      description: name,
      variant: 'success',
    }),
  });
  const form = useEdits(equipmentTexts(piece), save);
  return (
    <FormScreen
      palette={palette}
      footer={<SubmitFooter palette={palette} submit={save} input={equipmentInput(form.fields)} />}
    >
      <EquipmentFields palette={palette} form={form} />
      <EquipmentQrCard palette={palette} equipmentId={piece.id} />
    </FormScreen>
  );
}
