import type { HostInstance } from 'react-native';

/** Scrolls as far as it takes to see the end of a form, but not past the field in focus. */
export function bringIntoSight(node: HostInstance | null): void {
  const field = document.activeElement;
  if (!(node instanceof HTMLElement) || !field?.matches('input, textarea')) return;
  for (const part of [node, field]) part.scrollIntoView({ block: 'nearest' });
}
