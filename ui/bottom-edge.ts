import { createContext, useContext } from 'react';
import { useKeyboardIsOpen } from '@/platform/keyboard-space';
import { useEdgeInsets } from '@/platform/safe-area';

/** True where a tab bar or a sheet's own edge already keeps the system's buttons clear of what it holds. */
export const BottomIsClear = createContext(false);

/** How much of the screen's bottom the system's buttons cover; above the keyboard there are none. */
export function useScreenEnd(): number {
  const { bottom } = useEdgeInsets();
  return useKeyboardIsOpen() ? 0 : bottom;
}

/** The same for a page, which may end above the screen's bottom. */
export function useBottomInset(): number {
  const bottom = useScreenEnd();
  return useContext(BottomIsClear) ? 0 : bottom;
}
