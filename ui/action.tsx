import { createContext, type ReactNode, useContext } from 'react';
import { Text, View } from 'react-native';
import type { IconName } from '@/platform/icon';
import { Icon } from './icon';
import {
  accentEdge,
  controlEdge,
  type Palette,
  radius,
  spacing,
  textIsLarge,
  tintOn,
  touch,
  type,
} from './theme/theme';
import { Touch } from './touch';

/** Whether two actions share a line, each with its picture beside the word. */
const InPairs = createContext(false);

interface ActionRowProps {
  /** Two to a line, each with its picture beside the word: for any number but three short words. */
  pairs?: boolean;
  children: ReactNode;
}

export function ActionRow({ pairs = false, children }: ActionRowProps) {
  const large = textIsLarge();
  const wraps = pairs || large;
  return (
    <InPairs value={pairs && !large}>
      <View style={{ flexDirection: 'row', flexWrap: wraps ? 'wrap' : 'nowrap', gap: spacing.sm }}>
        {children}
      </View>
    </InPairs>
  );
}

interface ActionProps {
  icon: IconName;
  label: string;
  palette: Palette;
  disabled?: boolean;
  /** Its work runs, and a press ends that. */
  running?: boolean;
  onPress: () => void;
}

/** One of a row's equal tiles: a picture and a word. */
export function Action({ icon, label, palette, disabled = false, running = false, onPress }: ActionProps) {
  const isPair = useContext(InPairs);
  const ink = running ? palette.primaryForeground : palette.foreground;
  return (
    <Touch
      aria-label={label}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => ({
        flexGrow: 1,
        flexShrink: 1,
        flexBasis: isPair || textIsLarge() ? '40%' : 0,
        flexDirection: isPair ? 'row' : 'column',
        minWidth: 0,
        minHeight: touch.min,
        alignItems: 'center',
        justifyContent: 'center',
        gap: isPair ? spacing.sm : 6,
        paddingVertical: isPair ? spacing.sm : 14,
        paddingHorizontal: spacing.xs,
        borderWidth: 1,
        borderRadius: radius.md,
        borderColor: running ? accentEdge(palette) : controlEdge(palette),
        ...(running && { backgroundColor: palette.primary }),
        opacity: disabled ? 0.35 : pressed ? 0.7 : 1,
      })}
    >
      <Icon name={icon} size={22} color={running ? ink : tintOn(palette, palette.primary)} />
      <Text
        android_hyphenationFrequency="normal"
        style={[
          type.caption,
          { fontWeight: '600', textAlign: 'center', color: ink },
          isPair ? { flexShrink: 1 } : { alignSelf: 'stretch' },
        ]}
      >
        {label}
      </Text>
    </Touch>
  );
}
