import type { HostInstance } from 'react-native';

const returns = new WeakMap<object, ReturnType<typeof setTimeout>>();

/** For that long the pointer passes through the element to what lies behind it. */
export function putOutOfReach(node: HostInstance | null, milliseconds: number): void {
  if (!(node instanceof HTMLElement)) return;
  clearTimeout(returns.get(node));
  node.style.pointerEvents = 'none';
  returns.set(
    node,
    setTimeout(() => {
      node.style.pointerEvents = '';
    }, milliseconds),
  );
}
