import { useT } from '@/data/translation';
import { currentLanguage, type Translator } from '@/i18n';
import { Badge, type BadgeTone, type Palette } from '@/ui';
import type { Vehicle } from './vehicle-list';

/** In the order in which the form offers them. */
export const VEHICLE_STATUSES = [
  { value: 'active', labelKey: 'vehicles.status.active', tone: 'success' },
  { value: 'in_shop', labelKey: 'vehicles.status.inShop', tone: 'warning' },
  { value: 'retired', labelKey: 'vehicles.status.retired', tone: 'neutral' },
] as const satisfies { value: Vehicle['status']; tone: BadgeTone; labelKey: string }[];

export function VehicleStatusBadge({ palette, status }: { palette: Palette; status: Vehicle['status'] }) {
  const t = useT();
  const look = VEHICLE_STATUSES.find(({ value }) => value === status);
  return look ? <Badge wide palette={palette} label={t(look.labelKey)} tone={look.tone} /> : null;
}

export const milesText = (t: Translator, miles: number): string =>
  t('mobile.vehicle.milesCount', { count: miles.toLocaleString(currentLanguage()) });
