import { Text } from 'react-native';
import { useBottomInset } from './bottom-edge';
import { centredGlyph, elevation, type Palette, radius, spacing } from './theme/theme';
import { Touch } from './touch';

const SIZE = 56;

/** The bottom padding that keeps the last content clear of the add button. */
export const FAB_CLEARANCE = SIZE + 2 * spacing.lg;

/** The bottom padding of a page's content, with room for the add button or without. */
export const usePageEnd = (fab: boolean): number => (fab ? FAB_CLEARANCE : spacing.xl) + useBottomInset();

interface FabProps {
  palette: Palette;
  label: string;
  onPress: () => void;
}

/** The round add button over the bottom right corner of a page. */
export function Fab({ palette, label, onPress }: FabProps) {
  const bottom = spacing.lg + useBottomInset();
  return (
    <Touch
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [
        elevation(palette, 'raised'),
        {
          position: 'absolute',
          right: spacing.lg,
          bottom,
          width: SIZE,
          height: SIZE,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: radius.pill,
          backgroundColor: palette.primary,
          opacity: pressed ? 0.85 : 1,
        },
      ]}
    >
      <Text
        aria-hidden
        allowFontScaling={false}
        style={[{ fontSize: 32, fontWeight: '300', color: palette.primaryForeground }, centredGlyph(36)]}
      >
        +
      </Text>
    </Touch>
  );
}
