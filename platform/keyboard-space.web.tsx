import { type ComponentRef, useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import type { KeyboardSpaceProps } from './keyboard-space';

// The field that the browser scrolls to stays clear of what stands below the page, and grows with its text.
const fields = document.createElement('style');
fields.textContent = 'input, textarea { scroll-margin-block: 24px } textarea { field-sizing: content }';
document.head.append(fields);

/** A phone's browser lays its keyboard over the page and only shrinks the visual viewport. */
export function KeyboardSpace({ style, children }: KeyboardSpaceProps) {
  const place = useRef<ComponentRef<typeof View>>(null);
  const [covered, setCovered] = useState(0);

  useEffect(() => {
    const viewport = window.visualViewport;
    if (!viewport) return;
    const measure = () =>
      place.current?.measureInWindow((_x, y, _width, height) => {
        const visibleEnd = viewport.offsetTop + viewport.height;
        setCovered(viewport.scale === 1 ? Math.max(0, Math.round(y + height - visibleEnd)) : 0);
      });
    viewport.addEventListener('resize', measure);
    viewport.addEventListener('scroll', measure);
    return () => {
      viewport.removeEventListener('resize', measure);
      viewport.removeEventListener('scroll', measure);
    };
  }, []);

  useEffect(() => {
    if (covered > 0) document.activeElement?.scrollIntoView({ block: 'nearest' });
  }, [covered]);

  return (
    <View ref={place} style={[{ flex: 1 }, style, { paddingBottom: covered }]}>
      {children}
    </View>
  );
}

/** A browser has no buttons of its own on the page that a keyboard could cover. */
export const useKeyboardIsOpen = (): boolean => false;
