import type { PermissionKey } from '@/rules/permissions';
import { useSession } from './session';

/** A right, or several of which any one will do. */
export type Needed = PermissionKey | readonly PermissionKey[];

/** Whether the member's role gives them the right. */
export function useMay(needed: Needed): boolean {
  const held = useSession().membership?.permissions ?? [];
  return [needed].flat().some((permission) => held.includes(permission));
}
