import { useT } from '@/data/translation';
import { useTeamMembers } from '@/features/team/team-members';
import { Card, type Edits, Field, forExample, type Palette, ReadSection, Segmented, Select } from '@/ui';
import type { Vehicle } from './vehicle-list';
import { VEHICLE_STATUSES } from './vehicle-look';
import type { VehicleInput } from './vehicle-record';

export const vehicleFields = (vehicle: Vehicle | null) => ({
  name: vehicle?.name ?? '',
  licensePlate: vehicle?.licensePlate ?? '',
  status: vehicle?.status ?? 'active',
  assignedTeamMemberId: vehicle?.assignedTeamMemberId ?? null,
  make: vehicle?.make ?? '',
  model: vehicle?.model ?? '',
  year: vehicle?.year ? String(vehicle.year) : '',
  color: vehicle?.color ?? '',
  vin: vehicle?.vin ?? '',
  notes: vehicle?.notes ?? '',
});

type VehicleFieldValues = ReturnType<typeof vehicleFields>;

const isYear = (typed: string) => /^(\d{4})?$/.test(typed.trim());

/** What the form sends; null until the vehicle has a name, and while its year is none. */
export function vehicleInput(fields: VehicleFieldValues): VehicleInput | null {
  const filled = (text: string) => text.trim() || null;
  const name = fields.name.trim();
  return name === '' || !isYear(fields.year)
    ? null
    : {
        name,
        make: filled(fields.make),
        model: filled(fields.model),
        year: filled(fields.year),
        licensePlate: filled(fields.licensePlate),
        vin: filled(fields.vin),
        color: filled(fields.color),
        notes: filled(fields.notes),
        status: fields.status,
        assignedTeamMemberId: fields.assignedTeamMemberId,
      };
}

interface VehicleFieldsProps {
  palette: Palette;
  form: Edits<VehicleFieldValues>;
}

export function VehicleFields({ palette, form }: VehicleFieldsProps) {
  const t = useT();
  const bind = (name: Parameters<typeof form.text>[0]) => ({
    ...form.text(name),
    palette,
    autoComplete: 'off' as const,
  });
  const code = { autoCapitalize: 'characters', autoCorrect: false } as const;
  return (
    <>
      <Card palette={palette} title={t('mobile.vehicleEdit.whichVan')}>
        <Field
          {...bind('name')}
          label={t('common.name')}
          placeholder={t('mobile.vehicleEdit.namePlaceholder')}
          hint={t('mobile.vehicleEdit.nameHint')}
          autoCapitalize="words"
        />
        <Field {...bind('licensePlate')} {...code} label={t('mobile.vehicleEdit.registration')} />
        <Segmented
          palette={palette}
          label={t('common.status')}
          value={form.fields.status}
          options={VEHICLE_STATUSES.map(({ value, labelKey }) => ({ value, label: t(labelKey) }))}
          onChange={(status) => form.edit({ status })}
        />
      </Card>
      <Card palette={palette} title={t('warehouses.table.driver')}>
        <DriverPicker palette={palette} form={form} />
      </Card>
      <Card palette={palette} title={t('mobile.customer.details')}>
        <Field
          {...bind('make')}
          label={t('vehicles.fields.make')}
          placeholder={t('mobile.vehicleEdit.makePlaceholder')}
          autoCapitalize="words"
        />
        <Field
          {...bind('model')}
          label={t('vehicles.fields.model')}
          placeholder={t('mobile.vehicleEdit.modelPlaceholder')}
          autoCapitalize="words"
        />
        <Field
          {...bind('year')}
          label={t('vehicles.fields.year')}
          inputMode="numeric"
          maxLength={4}
          error={isYear(form.fields.year) ? null : forExample('2019')}
        />
        <Field {...bind('color')} label={t('settings.workflow.colour')} autoCapitalize="words" />
        <Field
          {...bind('vin')}
          {...code}
          label={t('vehicles.fields.vin')}
          hint={t('mobile.vehicleEdit.vinHint')}
        />
        <Field {...bind('notes')} label={t('common.notes')} multiline />
      </Card>
    </>
  );
}

const NOBODY = '__unassigned__';

function DriverPicker({ palette, form }: VehicleFieldsProps) {
  const t = useT();
  const driverId = form.fields.assignedTeamMemberId;
  return (
    <ReadSection palette={palette} read={useTeamMembers()}>
      {(members) => (
        <Select
          searchable
          palette={palette}
          label={t('vehicles.table.assignedTo')}
          searchPlaceholder={t('team.searchAriaLabel')}
          // A driver who has left can't be chosen, but stays until somebody else is.
          placeholder={members.find(({ id }) => id === driverId)?.fullName}
          value={driverId ?? NOBODY}
          options={[
            { value: NOBODY, label: t('vehicles.fields.unassigned') },
            ...members
              .filter(({ isActive }) => isActive)
              .map(({ id, fullName, role }) => ({ value: id, label: fullName, detail: role || undefined })),
          ]}
          onChange={(chosen) => form.edit({ assignedTeamMemberId: chosen === NOBODY ? null : chosen })}
        />
      )}
    </ReadSection>
  );
}
