import type { ViewNode, ViewTree } from './view-tree';

/** A view as the member meets it: with what it stands in. */
export interface Shown {
  node: ViewNode;
  within: Shown | null;
}

/** An open modal is a window of its own, over everything else. */
export const openModal = (views: ViewTree): Shown | undefined =>
  [...everything(views)].filter(({ node }) => node.view === 'ModalHostView').at(-1);

/** What is on the screen now, from back to front. */
export function onScreen(views: ViewTree): Shown[] {
  const modal = openModal(views);
  return modal ? [...walk(modal.node, null)] : [...everything(views)];
}

function* everything(views: ViewTree): Generator<Shown> {
  for (const root of views.roots()) yield* walk(root, null);
}

function* walk(node: ViewNode, within: Shown | null): Generator<Shown> {
  const { display, opacity, activityState, hidden } = node.props;
  if (display === 'none' || opacity === 0 || activityState === 0 || hidden === true) return;
  const shown = { node, within };
  yield shown;
  // Of a stack only the last screen can be seen.
  const screens = node.view === 'RNSScreenStack' ? node.children.slice(-1) : node.children;
  for (const child of screens) yield* walk(child, shown);
}

function textOf({ view, props, children }: ViewNode): string {
  return view === 'RCTRawText' ? String(props.text ?? '') : children.map(textOf).join('');
}

/** What the screen reader would say of a view; nothing when it passes it over. */
export function nameOf(node: ViewNode): string | null {
  const { accessibilityLabel, accessible } = node.props;
  if (typeof accessibilityLabel === 'string') return accessibilityLabel;
  return node.view === 'RCTText' || accessible ? textOf(node) : null;
}

/** The screen in words, for whoever reads why a test failed. */
export function outline(views: ViewTree): string {
  return onScreen(views)
    .flatMap(({ node, within }) => {
      const name = nameOf(node);
      if (!name || (within && nameOf(within.node) === name)) return [];
      const role = node.props.accessibilityRole ?? node.props.role;
      return [`  ${typeof role === 'string' ? role : node.view}: ${name}`];
    })
    .join('\n');
}
