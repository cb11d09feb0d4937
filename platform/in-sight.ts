import type { HostInstance } from 'react-native';

/** The phone scrolls by itself to the field in focus, and its keyboard takes the rest of the page. */
export function bringIntoSight(_node: HostInstance | null): void {}
