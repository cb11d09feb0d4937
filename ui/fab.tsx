import { createContext, useContext } from 'react';
import { Pressable, Text } from 'react-native';
import { useEdgeInsets } from '@/platform/safe-area';
import { accentEdge, centredGlyph, elevation, type Palette, radius, spacing } from './theme';

/** True for everything above the tab bar, which has already kept the system's bottom edge clear. */
export const AboveTabBar = createContext(false);

interface FabProps {
  palette: Palette;
  label: string;
  onPress: () => void;
}

/** The round add button over the bottom right corner of a page. */
export function Fab({ palette, label, onPress }: FabProps) {
  const { bottom } = useEdgeInsets();
  const aboveTabBar = useContext(AboveTabBar);
  return (
    <Pressable
      role="button"
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => [
        elevation(palette, 'raised'),
        {
          position: 'absolute',
          right: spacing.lg,
          bottom: spacing.lg + (aboveTabBar ? 0 : bottom),
          width: 56,
          height: 56,
          alignItems: 'center',
          justifyContent: 'center',
          borderRadius: radius.pill,
          borderWidth: 1,
          borderColor: accentEdge(palette),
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
    </Pressable>
  );
}
