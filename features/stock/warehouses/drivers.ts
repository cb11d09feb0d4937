import { useTeamMembers } from '@/features/team/team-members';
import { useVehicles } from '../vehicles/vehicle-list';

/** The names of those who drive the vehicles, by vehicle. */
export function useDrivers(): ReadonlyMap<string, string> {
  const members = useTeamMembers().data ?? [];
  const vehicles = useVehicles().data ?? [];
  const names = new Map(members.map(({ id, fullName }) => [id, fullName]));
  return new Map(
    vehicles.flatMap(({ id, assignedTeamMemberId }) => {
      const name = names.get(assignedTeamMemberId ?? '');
      return name ? [[id, name] as const] : [];
    }),
  );
}
