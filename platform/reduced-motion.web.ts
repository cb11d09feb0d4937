import { useSyncExternalStore } from 'react';

const query = typeof matchMedia === 'function' ? matchMedia('(prefers-reduced-motion: reduce)') : null;

function subscribe(listener: () => void) {
  query?.addEventListener('change', listener);
  return () => query?.removeEventListener('change', listener);
}

/** Whether the member asked the device for less movement. */
export const useReducedMotion = (): boolean => useSyncExternalStore(subscribe, () => query?.matches ?? false);
