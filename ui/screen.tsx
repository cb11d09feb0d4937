import type { ReactNode } from 'react';
import { ScrollView, type ScrollViewProps, type StyleProp, View, type ViewStyle } from 'react-native';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { usePageEnd } from './fab';
import { FieldChain } from './forms/field-chain';
import { keyboardScroll } from './keyboard-scroll';
import { useScrollEdge } from './scroll-edge';
import { type Palette, spacing } from './theme/theme';
import { PageGround } from './thumb';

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
  const { edge, onScroll } = useScrollEdge(palette);
  const fill = { flex: 1, backgroundColor: palette.background };

  if (!scroll) {
    const middle = centred && ({ alignItems: 'center', justifyContent: 'center' } as const);
    return <View style={[fill, { paddingBottom }, middle, contentStyle]}>{children}</View>;
  }
  const middle = centred && ({ flexGrow: 1, justifyContent: 'center' } as const);
  return (
    <KeyboardSpace style={fill}>
      {edge}
      <ScrollView
        style={{ flex: 1 }}
        scrollEventThrottle={16}
        {...keyboardScroll}
        {...scrollProps}
        onScroll={(event) => {
          onScroll(event);
          scrollProps.onScroll?.(event);
        }}
        contentContainerStyle={[
          { padding: spacing.lg, gap: spacing.lg, paddingBottom },
          middle,
          contentStyle,
        ]}
      >
        <PageGround>
          <FieldChain>{children}</FieldChain>
        </PageGround>
      </ScrollView>
    </KeyboardSpace>
  );
}
