import { useLocalSearchParams } from 'expo-router';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import {
  Badge,
  Card,
  DeleteButton,
  DetailRow,
  formatDate,
  NotesCard,
  type Palette,
  RecordHeader,
  RecordPage,
  usePalette,
  useSubmit,
  useWayBack,
} from '@/ui';
import { EquipmentQrCard } from '../stickers/equipment-qr-card';
import { type EquipmentDetail, useDeleteEquipment, useEquipmentDetail } from './equipment';
import { ServiceLog } from './service-log';
import { WARRANTY_TONES, warrantyState } from './warranty';

/** One piece at a customer's, with what was done to it. */
export function EquipmentScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Equipment key={id} id={id} />;
}

function Equipment({ id }: { id: string }) {
  const palette = usePalette();
  const t = useT();
  const canWrite = useMay('customers:write');
  const equipment = useEquipmentDetail(id);
  return (
    <>
      <RecordHeader
        title={equipment.data?.name ?? t('common.lookup.kinds.equipment')}
        edit={equipment.data && canWrite && { label: t('mobile.asset.editTitle'), href: `/asset/edit/${id}` }}
      />
      <RecordPage
        palette={palette}
        read={equipment}
        couldNotLoad={t('mobile.asset.loadError')}
        missing={{ title: t('mobile.asset.notHere'), body: t('mobile.asset.maybeDeleted') }}
      >
        {(piece) => (
          <>
            <Identity palette={palette} piece={piece} />
            <Dates palette={palette} piece={piece} />
            <NotesCard palette={palette} notes={piece.notes} />
            <EquipmentQrCard palette={palette} equipmentId={id} />
            <ServiceLog palette={palette} equipmentId={id} entries={piece.serviceLog} canWrite={canWrite} />
            {canWrite && <DeleteEquipment palette={palette} piece={piece} />}
          </>
        )}
      </RecordPage>
    </>
  );
}

interface PieceProps {
  palette: Palette;
  piece: EquipmentDetail;
}

function Identity({ palette, piece }: PieceProps) {
  const t = useT();
  const unknown = t('dashboard.insuranceNotRecorded');
  return (
    <Card palette={palette} title={t('products.form.identity')}>
      <DetailRow palette={palette} label={t('vehicles.fields.make')} value={piece.brand || unknown} />
      <DetailRow palette={palette} label={t('vehicles.fields.model')} value={piece.model || unknown} />
      <DetailRow
        numeric
        palette={palette}
        label={t('documents.assetRegister.serial')}
        value={piece.serialNumber || unknown}
      />
      <DetailRow palette={palette} label={t('common.lookup.kinds.customer')} value={piece.customerName} />
      {piece.propertyLabel && (
        <DetailRow palette={palette} label={t('mobile.asset.where')} value={piece.propertyLabel} />
      )}
    </Card>
  );
}

function Dates({ palette, piece }: PieceProps) {
  const t = useT();
  const unknown = t('dashboard.insuranceNotRecorded');
  const warranty = warrantyState(piece.warrantyExpiresAt);
  const months = piece.serviceIntervalMonths;
  return (
    <Card palette={palette} title={t('mobile.asset.dates')}>
      <DetailRow
        numeric
        palette={palette}
        label={t('documents.assetRegister.installed')}
        value={formatDate(piece.installDate, { year: 'always', fallback: unknown })}
      />
      <DetailRow
        palette={palette}
        label={t('documents.assetRegister.warranty')}
        value={
          warranty ? (
            <Badge
              wide
              palette={palette}
              label={t(warranty.key, warranty.values)}
              tone={WARRANTY_TONES[warranty.tone]}
            />
          ) : (
            unknown
          )
        }
      />
      <DetailRow
        palette={palette}
        label={t('mobile.asset.servicedEvery')}
        value={months ? t('mobile.act.monthsCount', { count: months }) : t('equipment.serviceIntervalNone')}
      />
    </Card>
  );
}

function DeleteEquipment({ palette, piece }: PieceProps) {
  const t = useT();
  const { id, name, customerId } = piece;
  const goBack = useWayBack(customerId ? `/customer/${customerId}` : '/customers');
  const remove = useSubmit(useDeleteEquipment(id), {
    label: t('equipment.deleteEquipment'),
    leave: goBack,
    done: () => ({ title: t('mobile.act.deletedName', { name }), variant: 'success' }),
    couldNot: t('mobile.customer.couldNotDeleteAddress'),
  });
  return (
    <DeleteButton
      palette={palette}
      submit={remove}
      question={{
        title: t('mobile.act.deleteNameConfirm', { name }),
        message: t('mobile.asset.deleteBody'),
        cancelLabel: t('maintenancePlans.agreement.keepIt'),
      }}
    />
  );
}
