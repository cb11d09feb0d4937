import { inEnglish } from '@/data/translation';
import type { Vehicle } from '../vehicles/vehicle-list';
import { baseOf, type Warehouse } from './warehouses';

/** What the member has done with the vans of a location: true for those added, false for those taken off. */
export type VanEdits = Readonly<Record<string, boolean>>;

/** The vans based at the location as last read, with the member's changes over them. */
export function basedVans(
  locationId: string | undefined,
  all: readonly Warehouse[],
  edits: VanEdits,
): string[] {
  const based = all.flatMap((place) =>
    place.vehicleId && locationId && baseOf(place, all)?.id === locationId ? [place.vehicleId] : [],
  );
  const added = Object.keys(edits).filter((id) => edits[id] && !based.includes(id));
  return [...based.filter((id) => edits[id] !== false), ...added];
}

interface TakenVan {
  vehicleId: string;
  /** Undefined when its base is no longer there. */
  base: string | undefined;
}

/** The vans that load somewhere else by somebody's choice, and not from the default location. */
export function vansElsewhere(locationId: string | undefined, all: readonly Warehouse[]): TakenVan[] {
  const defaultId = all.find(({ isDefault }) => isDefault)?.id;
  return all.flatMap((van) => {
    const { vehicleId, parentWarehouseId: baseId } = van;
    if (!vehicleId || !baseId || baseId === locationId || baseId === defaultId) return [];
    return { vehicleId, base: baseOf(van, all)?.name };
  });
}

/** Says which vehicles are not offered, and where to look for them. */
export function elsewhereText(taken: readonly TakenVan[], vehicles: readonly Vehicle[]): string | null {
  const names = taken.flatMap(({ vehicleId, base = inEnglish('somewhere else', '…') }) => {
    const vehicle = vehicles.find(({ id }) => id === vehicleId);
    return vehicle ? `${vehicle.name} (${base})` : [];
  });
  return names.length > 0 ? names.join(', ') : null;
}
