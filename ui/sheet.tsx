import { type ReactNode, useEffect, useState } from 'react';
import { Animated, Modal, Platform, StyleSheet, useWindowDimensions, View } from 'react-native';
import { useT } from '@/data/translation';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { useReducedMotion } from '@/platform/reduced-motion';
import { useEdgeInsets } from '@/platform/safe-area';
import { BottomIsClear, useScreenEnd } from './bottom-edge';
import { FieldChain } from './forms/field-chain';
import { column, type Palette, radius, spacing } from './theme/theme';
import { OffTheGround } from './thumb';
import { Touch } from './touch';

interface SheetProps {
  visible: boolean;
  palette: Palette;
  /** Names the sheet for the screen reader. */
  label: string;
  /** For a form, which may need the whole height. */
  tall?: boolean;
  children: ReactNode;
  onClose: () => void;
}

/** A panel at the bottom of the screen, in reach of the thumb; a tap beside it or "back" closes it. */
export function Sheet({ visible, palette, label, tall = false, children, onClose }: SheetProps) {
  const t = useT();
  const { top } = useEdgeInsets();
  const bottom = useScreenEnd();
  return (
    <Modal
      transparent
      visible={visible}
      animationType={useReducedMotion() ? 'none' : 'fade'}
      aria-label={label}
      onRequestClose={onClose}
      statusBarTranslucent
      navigationBarTranslucent
    >
      <OffTheGround>
        <KeyboardSpace>
          <View style={[styles.above, { paddingTop: top + spacing.xl }]}>
            <Rise part={tall ? 1 : 0.66}>
              <View
                // First in the sheet, so it has the focus when it opens.
                tabIndex={-1}
                style={{
                  outlineWidth: 0,
                  flexShrink: 1,
                  padding: spacing.lg,
                  paddingBottom: spacing.lg + bottom,
                  backgroundColor: palette.card,
                  borderTopLeftRadius: radius.lg,
                  borderTopRightRadius: radius.lg,
                  borderTopWidth: StyleSheet.hairlineWidth,
                  borderColor: palette.cardBorder,
                }}
              >
                <BottomIsClear value={true}>
                  <FieldChain>{children}</FieldChain>
                </BottomIsClear>
              </View>
            </Rise>
          </View>
          <Touch
            unseen
            aria-label={t('common.close')}
            // On the phone a reader would begin with it, and "back" does the same.
            importantForAccessibility="no"
            onPress={onClose}
            style={[StyleSheet.absoluteFill, { backgroundColor: 'rgba(0, 0, 0, 0.5)' }]}
          />
        </KeyboardSpace>
      </OffTheGround>
    </Modal>
  );
}

const styles = StyleSheet.create({
  // In a browser "box-none" works from a style sheet alone.
  above: { ...column, flex: 1, justifyContent: 'flex-end', zIndex: 1, pointerEvents: 'box-none' },
});

const RISE = 32;

/** The last bit of a way up from the edge shows where the sheet belongs. */
function Rise({ part, children }: { part: number; children: ReactNode }) {
  const reduced = useReducedMotion();
  const { height } = useWindowDimensions();
  const [below] = useState(() => new Animated.Value(reduced ? 0 : RISE));
  useEffect(() => {
    const useNativeDriver = Platform.OS !== 'web';
    Animated.timing(below, { toValue: 0, duration: 180, useNativeDriver }).start();
  }, [below]);
  return (
    <Animated.View style={{ flexShrink: 1, maxHeight: height * part, transform: [{ translateY: below }] }}>
      {children}
    </Animated.View>
  );
}
