/** The van that the member drives; none is known yet. */
export const useMyVehicle = (): { data?: { id: string } | null } => ({});
