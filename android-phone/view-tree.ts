import type { Engine } from './engine';

type Props = Record<string, unknown>;

/** A view as the phone holds it: the app replaces views, it never changes them. */
export interface ViewNode {
  tag: number;
  view: string;
  props: Props;
  /** The app's own object for this view, which stays the same while the view is there. */
  handle: object;
  children: ViewNode[];
}

export interface ViewTree {
  /** What the app has put on the screen. */
  roots(): ViewNode[];
  /** Tells the app of something that happened to a view. */
  send(node: ViewNode, event: string, body?: object): void;
  findByTag(tag: number): ViewNode | undefined;
  /** Has the next view that the app makes fail so. */
  spoilNext(fail: () => never): void;
}

const SIZE = { width: 411, height: 914 };
const INSETS = { top: 24, right: 0, bottom: 48, left: 0 };
export const WINDOW_METRICS = { insets: INSETS, frame: { x: 0, y: 0, ...SIZE } };

/** What React's priorities for its work are called on the native side. */
const PRIORITY = {
  unstable_DiscreteEventPriority: 2,
  unstable_ContinuousEventPriority: 8,
  unstable_DefaultEventPriority: 32,
  unstable_IdleEventPriority: 268435456,
};

/** Keeps the views that the app makes; every one of them fills the screen. */
export function createViewTree({ globals, guarded }: Engine): ViewTree {
  const roots = new Map<number, ViewNode[]>();
  const measured = new WeakSet<object>();
  let spoiled: (() => never) | undefined;
  let priority = PRIORITY.unstable_DefaultEventPriority;
  let dispatch = (_handle: object, _event: string, _body: object): void => undefined;

  const later = (work: () => void) => setImmediate(guarded(work));

  const tell = (node: ViewNode, event: string, body: object) =>
    dispatch(node.handle, event, { target: node.tag, ...body });

  function send(node: ViewNode, event: string, body: object = {}) {
    priority = PRIORITY.unstable_DiscreteEventPriority;
    try {
      tell(node, event, body);
    } finally {
      priority = PRIORITY.unstable_DefaultEventPriority;
    }
  }

  /** New views are told their size and what the system covers of them. */
  function measure(node: ViewNode) {
    if (!measured.has(node.handle)) {
      measured.add(node.handle);
      if (node.props.onLayout) later(() => tell(node, 'topLayout', { layout: { x: 0, y: 0, ...SIZE } }));
      if (node.view === 'RNCSafeAreaProvider') later(() => tell(node, 'topInsetsChange', WINDOW_METRICS));
    }
    node.children.forEach(measure);
  }

  const changed = (props: Props, changes: Props | null): Props =>
    Object.fromEntries(
      Object.entries({ ...props, ...changes }).filter(([, value]) => value !== null && value !== undefined),
    );

  const geometry = {
    measure: (_node: unknown, done: (...box: number[]) => void) =>
      later(() => done(0, 0, SIZE.width, SIZE.height, 0, 0)),
    measureInWindow: (_node: unknown, done: (...box: number[]) => void) =>
      later(() => done(0, 0, SIZE.width, SIZE.height)),
    measureLayout: (_node: unknown, _in: unknown, _fail: unknown, done: (...box: number[]) => void) =>
      later(() => done(0, 0, SIZE.width, SIZE.height)),
    getBoundingClientRect: () => [0, 0, SIZE.width, SIZE.height],
    setNativeProps: () => undefined,
    compareDocumentPosition: () => 0,
  };

  globals.nativeFabricUIManager = {
    ...geometry,
    ...PRIORITY,
    unstable_getCurrentEventPriority: () => priority,
    registerEventHandler(handler: typeof dispatch) {
      dispatch = handler;
    },
    createNode(tag: number, view: string, _root: number, props: Props, handle: object): ViewNode {
      spoiled?.();
      return { tag, view, props: changed({}, props), handle, children: [] };
    },
    cloneNode: (node: ViewNode) => ({ ...node, children: [...node.children] }),
    cloneNodeWithNewChildren: (node: ViewNode) => ({ ...node, children: [] }),
    cloneNodeWithNewProps: (node: ViewNode, props: Props) => ({
      ...node,
      props: changed(node.props, props),
      children: [...node.children],
    }),
    cloneNodeWithNewChildrenAndProps: (node: ViewNode, props: Props) => ({
      ...node,
      props: changed(node.props, props),
      children: [],
    }),
    createChildSet: () => [],
    appendChild(parent: ViewNode, child: ViewNode) {
      parent.children.push(child);
      return parent;
    },
    appendChildToSet: (set: ViewNode[], child: ViewNode) => set.push(child),
    completeRoot(root: number, children: ViewNode[]) {
      roots.set(root, [...children]);
      children.forEach(measure);
    },
    configureNextLayoutAnimation: () => undefined,
    sendAccessibilityEvent: () => undefined,
    setIsJSResponder: () => undefined,
    dispatchCommand: () => undefined,
    findShadowNodeByTag_DEPRECATED: () => null,
    findNodeAtPoint: (_node: unknown, _x: number, _y: number, done: (found: null) => void) => done(null),
  };

  const everyNode = (nodes: ViewNode[]): ViewNode[] =>
    nodes.flatMap((node) => [node, ...everyNode(node.children)]);
  const rootNodes = () => [...roots.values()].flat();
  return {
    roots: rootNodes,
    send,
    findByTag: (tag) => everyNode(rootNodes()).find((node) => node.tag === tag),
    spoilNext(fail) {
      spoiled = fail;
    },
  };
}
