import { randomUUID } from 'expo-crypto';

/** A UUID that never repeats, on this phone or any other. */
export const randomId = (): string => randomUUID();
