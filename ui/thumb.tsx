import { createContext, type ReactNode, useContext, useLayoutEffect, useRef, useState } from 'react';
import { type GestureResponderEvent, type HostInstance, StyleSheet, View } from 'react-native';
import { putOutOfReach } from '@/platform/out-of-reach';

/** Who aims at one thing must not hit another that has just taken its place: that one is deaf for so long. */
const DEAF_MS = 400;

/** After a shorter way than this the same thing still lies under the thumb. */
const THUMB = 24;

/** Something that can be pressed. */
interface Target {
  node: HostInstance | null;
  deafUntil: number;
}

function deafen(target: Target) {
  target.deafUntil = Date.now() + DEAF_MS;
  putOutOfReach(target.node, DEAF_MS);
}

const lastTap = { x: 0, y: 0, at: 0, target: null as Target | null, name: undefined as string | undefined };

/** Where a finger or a pointer pressed. Keys and screen readers say what they mean and can't miss it. */
function placeOf({ nativeEvent }: GestureResponderEvent) {
  const { pageX: x, pageY: y } = nativeEvent;
  const isAimed = !('detail' in nativeEvent && nativeEvent.detail === 0);
  return isAimed && typeof x === 'number' && typeof y === 'number' ? { x, y } : null;
}

/**
 * Tells whether a press is meant for the control that it hits. It is not while the control has only just come to
 * lie where the last tap was, has changed its name there, or has moved with its ground.
 */
export function useThumb(name: string | undefined) {
  const self = useRef<Target>({ node: null, deafUntil: 0 });
  const ground = useContext(Ground);

  // After every drawing, but it measures only in the moment after a tap.
  useLayoutEffect(() => {
    const target = self.current;
    if (lastTap.target === target) {
      // However long a slow line took to rename it: who taps again still means what it said before.
      if (lastTap.name !== name) deafen(target);
      lastTap.name = name;
      return;
    }
    if (Date.now() >= lastTap.at + DEAF_MS) return;
    const { x, y } = lastTap;
    target.node?.measureInWindow((left, top, width, height) => {
      if (x >= left && x <= left + width && y >= top && y <= top + height) deafen(target);
    });
  });

  useLayoutEffect(() => {
    const target = self.current;
    ground?.add(target);
    return () => void ground?.delete(target);
  }, [ground]);

  return {
    ref: (node: HostInstance | null) => {
      self.current.node = node;
    },
    isMeant(event: GestureResponderEvent): boolean {
      const place = placeOf(event);
      if (!place) return true;
      if (Date.now() < self.current.deafUntil) return false;
      Object.assign(lastTap, place, { at: Date.now(), target: self.current, name });
      return true;
    },
  };
}

/** Holds what moves together. */
const Ground = createContext<Set<Target> | null>(null);

/** For what lies over the page and doesn't move with it. */
export const OffTheGround = ({ children }: { children: ReactNode }) => (
  <Ground value={null}>{children}</Ground>
);

/** The content of a scrolling page. What grows on it pushes the rest away from under the thumb. */
export function PageGround({ children }: { children: ReactNode }) {
  const [targets] = useState(() => new Set<Target>());
  const places = useRef(new WeakMap<Target, number>());
  const firstLook = useRef(0);
  const origin = useRef<HostInstance>(null);

  const look = () => {
    firstLook.current ||= Date.now();
    const isNew = Date.now() < firstLook.current + DEAF_MS;
    origin.current?.measureInWindow((_left, start) => {
      for (const target of targets) {
        target.node?.measureInWindow((_x, top) => {
          const before = places.current.get(target);
          places.current.set(target, top - start);
          if (before === undefined ? !isNew : Math.abs(top - start - before) > THUMB) deafen(target);
        });
      }
    });
  };
  return (
    <Ground value={targets}>
      {children}
      {/* As large as the content, so it learns of every change of its size. Last, or a browser that keeps in place
          what is being read would hold on to it. */}
      <View ref={origin} aria-hidden onLayout={look} style={[StyleSheet.absoluteFill, styles.origin]} />
    </Ground>
  );
}

/** Which row each place of a list held last, whether it is drawn now or not. */
export type RowPlaces = Map<number, string>;

interface RowGroundProps {
  id: string;
  /** Its place in the list. */
  index: number;
  places: RowPlaces;
  children: ReactNode;
}

/**
 * A row of a list, which others push away when they come, go or change their order. One that is only drawn because
 * the member has scrolled to it has taken nobody's place.
 */
export function RowGround({ id, index, places, children }: RowGroundProps) {
  const [targets] = useState(() => new Set<Target>());
  const place = useRef(index);
  useLayoutEffect(() => {
    const hasMoved = place.current !== index || (places.get(index) ?? id) !== id;
    place.current = index;
    places.set(index, id);
    if (hasMoved) for (const target of targets) deafen(target);
  }, [id, index, places, targets]);
  return <Ground value={targets}>{children}</Ground>;
}

const styles = StyleSheet.create({ origin: { pointerEvents: 'none' } });
