import font from '@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf';
import glyphs from '@expo/vector-icons/build/vendor/react-native-vector-icons/glyphmaps/Ionicons.json';
import type { IconProps } from './icon';

const FAMILY = 'app-icons';

if (typeof FontFace !== 'undefined') document.fonts.add(new FontFace(FAMILY, `url("${font}")`));

/** The browser does so by itself when the first one is drawn. */
export function loadIcons(): void {}

/** Decoration only: the control that shows it carries the words. Its box stands before the font is there. */
export function Icon({ name, size, color }: IconProps) {
  return (
    <span
      aria-hidden
      style={{
        color,
        width: size,
        height: size,
        overflow: 'hidden',
        flexShrink: 0,
        textAlign: 'center',
        userSelect: 'none',
        font: `${size}px/1 ${FAMILY}`,
      }}
    >
      {String.fromCodePoint(glyphs[name])}
    </span>
  );
}
