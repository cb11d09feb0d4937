import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { KeyboardSpace } from '@/platform/keyboard-space';
import { useBottomInset } from '../bottom-edge';
import { keyboardScroll } from '../keyboard-scroll';
import { PageFooter } from '../page-footer';
import { useScrollEdge } from '../scroll-edge';
import { type Palette, spacing } from '../theme/theme';
import { PageGround } from '../thumb';
import { FieldChain } from './field-chain';
import type { RowOrder } from './row-order';

interface FormScreenProps {
  palette: Palette;
  children: ReactNode;
  /** Stays in reach above the keyboard: the error line and the button that sends the form. */
  footer?: ReactNode;
  /** The rows on it that can be put in order. */
  order?: Pick<RowOrder<unknown>, 'room' | 'scroll'>;
}

export function FormScreen({ palette, children, footer, order }: FormScreenProps) {
  const bottom = useBottomInset();
  const { edge, onScroll } = useScrollEdge(palette);
  return (
    <KeyboardSpace style={{ backgroundColor: palette.background }}>
      {edge}
      <ScrollView
        {...order?.scroll}
        style={{ flex: 1 }}
        onScroll={(event) => {
          onScroll(event);
          order?.scroll.onScroll(event);
        }}
        scrollEventThrottle={16}
        // The phone scrolls to the field in focus, and as far on as the content fades out.
        fadingEdgeLength={{ start: 0, end: spacing.xl }}
        contentContainerStyle={{
          padding: spacing.lg,
          paddingTop: spacing.lg + (order?.room.above ?? 0),
          paddingBottom: spacing.xl + (footer ? 0 : bottom) + (order?.room.below ?? 0),
          gap: spacing.lg,
        }}
        {...keyboardScroll}
      >
        <PageGround>
          <FieldChain>{children}</FieldChain>
        </PageGround>
      </ScrollView>
      {footer && <PageFooter palette={palette}>{footer}</PageFooter>}
    </KeyboardSpace>
  );
}
