import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { useBottomInset } from './bottom-edge';
import { keyboardScroll } from './keyboard-scroll';
import { type Palette, spacing } from './theme';

interface FormScreenProps {
  palette: Palette;
  children: ReactNode;
  /** Stays in reach above the keyboard: the error line and the button that sends the form. */
  footer?: ReactNode;
}

export function FormScreen({ palette, children, footer }: FormScreenProps) {
  const bottom = useBottomInset();
  return (
    <KeyboardSpace style={{ backgroundColor: palette.background }}>
      <ScrollView
        style={{ flex: 1 }}
        contentContainerStyle={{
          padding: spacing.lg,
          paddingBottom: spacing.xl + (footer ? 0 : bottom),
          gap: spacing.lg,
        }}
        {...keyboardScroll}
      >
        {children}
      </ScrollView>
      {footer && (
        <View
          style={{
            gap: spacing.sm,
            paddingHorizontal: spacing.lg,
            paddingTop: spacing.md,
            paddingBottom: spacing.lg + bottom,
            backgroundColor: palette.background,
            borderTopWidth: StyleSheet.hairlineWidth,
            borderTopColor: palette.border,
          }}
        >
          {footer}
        </View>
      )}
    </KeyboardSpace>
  );
}
