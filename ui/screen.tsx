import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { usePageEnd } from './fab';
import { keyboardScroll } from './keyboard-scroll';
import { type Palette, spacing } from './theme';

interface ScreenProps extends ScrollViewProps {
  palette: Palette;
  children: ReactNode;
  scroll?: boolean;
  centred?: boolean;
  /** Leaves room for the add button. */
  fab?: boolean;
  contentStyle?: StyleProp<ViewStyle>;
}

/** The page: plain, or scrolling with the content in one padded column. Further properties go to the scroll view. */
export function Screen({
  palette,
  children,
  scroll = false,
  centred = false,
  fab = false,
  contentStyle,
  ...scrollProps
}: ScreenProps) {
  const paddingBottom = usePageEnd(fab);
  const fill = { flex: 1, backgroundColor: palette.background };

  if (!scroll) {
    const middle = centred && ({ alignItems: 'center', justifyContent: 'center' } as const);
    return <View style={[fill, { paddingBottom }, middle, contentStyle]}>{children}</View>;
  }
  const middle = centred && ({ flexGrow: 1, justifyContent: 'center' } as const);
  return (
    <KeyboardSpace style={fill}>
      <ScrollView
        style={{ flex: 1 }}
        {...keyboardScroll}
        {...scrollProps}
        contentContainerStyle={[
          { padding: spacing.lg, gap: spacing.lg, paddingBottom },
          middle,
          contentStyle,
        ]}
      >
        {children}
      </ScrollView>
    </KeyboardSpace>
  );
}
