import type { HostInstance } from 'react-native';

/** Only a browser has a pointer that could pass through; on the phone the control itself lets the press go by. */
export function putOutOfReach(_node: HostInstance | null, _milliseconds: number): void {}
