import { useT } from '@/data/translation';
import {
  FormScreen,
  type Palette,
  ReadPage,
  RecordScreen,
  SubmitFooter,
  useEdits,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { EquipmentQrCard } from '../stickers/equipment-qr-card';
import { type EquipmentDetail, useEquipmentDetail, useUpdateEquipment } from './equipment';
import { EquipmentFields, equipmentInput, equipmentTexts } from './equipment-fields';

export function EditEquipmentScreen() {
  const t = useT();
  return (
    <RecordScreen
      title={t('mobile.assetEdit.title')}
      permission="customers:write"
      refusal={t('mobile.assetEdit.noPermission')}
      page={EditEquipment}
    />
  );
}

function EditEquipment({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  return (
    <ReadPage
      palette={palette}
      read={useEquipmentDetail(id)}
      couldNotLoad={t('mobile.asset.loadError')}
      missing={{ title: t('mobile.asset.notHere'), body: t('mobile.asset.maybeDeleted') }}
    >
      {(piece) => <EquipmentForm palette={palette} piece={piece} />}
    </ReadPage>
  );
}

function EquipmentForm({ palette, piece }: { palette: Palette; piece: EquipmentDetail }) {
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
      footer={<SubmitFooter replaces palette={palette} submit={save} input={equipmentInput(form.fields)} />}
    >
      <EquipmentFields palette={palette} form={form} />
      <EquipmentQrCard palette={palette} equipmentId={piece.id} />
    </FormScreen>
  );
}
