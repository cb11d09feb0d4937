import type { NativeMap } from './native-map';

export const nativeMap: NativeMap | null = null;
