import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import type { IconName } from '@/platform/icon';
import { Icon } from './icon';
import { type Palette, radius, spacing, textIsLarge, tintOn, touch, type } from './theme';
import { Touch } from './touch';

export function ActionRow({ children }: { children: ReactNode }) {
  return (
    <View style={{ flexDirection: 'row', flexWrap: textIsLarge() ? 'wrap' : 'nowrap', gap: 10 }}>
      {children}
    </View>
  );
}

interface ActionProps {
  icon: IconName;
  label: string;
  palette: Palette;
  disabled?: boolean;
  onPress: () => void;
}

/** One of a row's equal tiles: a picture over a word. */
export function Action({ icon, label, palette, disabled = false, onPress }: ActionProps) {
  return (
    <Touch
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        flexGrow: 1,
        flexShrink: 1,
        flexBasis: textIsLarge() ? '40%' : 0,
        minWidth: 0,
        minHeight: touch.min,
        alignItems: 'center',
        justifyContent: 'center',
        gap: 6,
        paddingVertical: 14,
        paddingHorizontal: spacing.xs,
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: palette.border,
        opacity: disabled ? 0.35 : pressed ? 0.7 : 1,
      })}
    >
      <Icon name={icon} size={22} color={tintOn(palette, palette.primary)} />
      <Text
        android_hyphenationFrequency="normal"
        style={[
          type.caption,
          { alignSelf: 'stretch', fontWeight: '600', textAlign: 'center', color: palette.foreground },
        ]}
      >
        {label}
      </Text>
    </Touch>
  );
}
