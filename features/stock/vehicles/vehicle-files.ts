import { apiDelete } from '@/data/api';
import { touchedBy } from '@/data/reading/data-sets';
import { useFileSending } from '@/data/sending/use-file-sending';
import { useWrite } from '@/data/sending/use-write';
import { vehiclePath } from './vehicle-record';

export const vehicleFilesPlace = (vehicleId: string) => `vehicle-files:${vehicleId}` as const;

const filesPath = (vehicleId: string) => `${vehiclePath(vehicleId)}/files`;

export const useUploadVehicleFile = (vehicleId: string) =>
  useFileSending({
    place: vehicleFilesPlace(vehicleId),
    path: filesPath(vehicleId),
    part: 'file',
    refresh: touchedBy('vehicle', vehicleId),
    makes: ({ name }) => ({ table: 'vehicle_files', match: { vehicle_id: vehicleId, name } }),
  });

export const useDeleteVehicleFile = (vehicleId: string) =>
  useWrite({
    changes: 'vehicle',
    id: vehicleId,
    write: (fileId: string) => apiDelete(filesPath(vehicleId), { fileId }),
  });
