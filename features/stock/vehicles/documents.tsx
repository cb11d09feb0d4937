import { Text, View } from 'react-native';
import { useT } from '@/data/translation';
import { canPickDocuments, pickDocument } from '@/platform/documents';
import {
  Action,
  ActionRow,
  Card,
  formatDate,
  type Palette,
  ReadSection,
  SendingFileRow,
  touch,
  type,
  useCamera,
  useToast,
} from '@/ui';
import { EntryRow, RemoveButton } from '../entry-row';
import type { VehicleSectionProps } from './log-section';
import { useDeleteVehicleFile, useUploadVehicleFile, vehicleFilesPlace } from './vehicle-files';
import { useVehicleHistory, type VehicleHistory } from './vehicle-history';
import type { Vehicle } from './vehicle-list';

/** The van's paperwork. */
export function Documents({ palette, vehicle, canWrite }: VehicleSectionProps) {
  const t = useT();
  return (
    <Card palette={palette} title={t('vehicles.documents.title')}>
      <ReadSection palette={palette} read={useVehicleHistory(vehicle.id)}>
        {({ files }) =>
          files.length > 0 ? (
            <View>
              {files.map((file) => (
                <FileRow
                  key={file.id}
                  palette={palette}
                  vehicleId={vehicle.id}
                  file={file}
                  canWrite={canWrite}
                />
              ))}
            </View>
          ) : (
            <Text style={[type.caption, { color: palette.mutedForeground }]}>
              {t('vehicles.documents.empty')}
            </Text>
          )
        }
      </ReadSection>
      {canWrite && <AddDocuments palette={palette} vehicle={vehicle} />}
    </Card>
  );
}

interface FileRowProps {
  palette: Palette;
  vehicleId: string;
  file: VehicleHistory['files'][number];
  canWrite: boolean;
}

function FileRow({ palette, vehicleId, file: { id, name, createdAt }, canWrite }: FileRowProps) {
  const t = useT();
  const deletion = useDeleteVehicleFile(vehicleId);
  return (
    <EntryRow
      palette={palette}
      title={name}
      subtitle={formatDate(createdAt)}
      removal={
        canWrite && (
          <RemoveButton
            palette={palette}
            label={t('common.delete')}
            question={{
              title: t('mobile.vehicle.deleteDocument'),
              message: t('mobile.vehicle.fileGoneForGood', { name }),
            }}
            write={deletion}
            id={id}
          />
        )
      }
    />
  );
}

function AddDocuments({ palette, vehicle }: { palette: Palette; vehicle: Vehicle }) {
  const t = useT();
  const { showToast } = useToast();
  const { files, send, tryAgain, drop } = useUploadVehicleFile(vehicle.id);
  const upload = async (file: Parameters<typeof send>[0]) => {
    const hasArrived = await send(file, { kind: 'document' });
    if (hasArrived) showToast({ title: t('mobile.vehicle.savedToVan'), variant: 'success' });
  };
  const camera = useCamera({
    place: vehicleFilesPlace(vehicle.id),
    why: 'mobile.vehicle.photosWhy',
    onShot: (photo) => void upload(photo),
  });
  const photograph = (source: 'camera' | 'library') =>
    void camera.open(source, undefined, `${vehicle.name}.jpg`);
  const attach = async () => {
    const file = await pickDocument();
    if (file) await upload(file);
  };
  return (
    <View style={{ gap: touch.gap }}>
      {files.map(({ id, name, status, error }) => (
        <SendingFileRow
          key={id}
          palette={palette}
          name={name}
          status={status}
          error={error}
          onTryAgain={() => tryAgain(id)}
          onRemove={() => drop(id)}
        />
      ))}
      <ActionRow pairs>
        <Action
          palette={palette}
          icon="camera-outline"
          label={t('mobile.vehicle.photograph')}
          onPress={() => photograph('camera')}
        />
        <Action
          palette={palette}
          icon="images-outline"
          label={t('mobile.vehicle.fromPhotos')}
          onPress={() => photograph('library')}
        />
        {canPickDocuments() && (
          <Action
            palette={palette}
            icon="attach-outline"
            label={t('mobile.vehicle.uploadFile')}
            onPress={() => void attach()}
          />
        )}
      </ActionRow>
    </View>
  );
}
