import { InteractionManager } from 'react-native';

declare module 'react-native' {
  /** Only in a browser. */
  export const InteractionManager: { setDeadline: (milliseconds: number) => void };
}

/**
 * In a browser a list draws its next rows in idle time, which a busy machine may never have: the list would end where
 * it began. With a limit for each go it doesn't wait for that.
 */
export const drawRowsInTime = () => InteractionManager.setDeadline(8);
