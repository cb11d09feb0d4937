import { createContext, useContext } from 'react';
import { useEdgeInsets } from '@/platform/safe-area';

/** True where a tab bar or a sheet's own edge already keeps the system's buttons clear of what it holds. */
export const BottomIsClear = createContext(false);

/** How much of the bottom the system covers. */
export function useBottomInset(): number {
  const { bottom } = useEdgeInsets();
  return useContext(BottomIsClear) ? 0 : bottom;
}
