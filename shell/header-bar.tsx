import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useEdgeInsets } from '@/platform/safe-area';
import { HeaderRefresh, headingLevel, type Palette, spacing } from '@/ui';
import { headerTitleStyle } from './navigation-theme';

const HEIGHT = 64;

interface HeaderBarProps {
  palette: Palette;
  title: string | undefined;
  /** Stands before the title. */
  back?: ReactNode;
  /** The buttons at its end. */
  children: ReactNode;
}

/** Above each tab and, in a browser, each page. The router's own header draws itself twice, and again when covered. */
export function HeaderBar({ palette, title, back, children }: HeaderBarProps) {
  const { top } = useEdgeInsets();
  const frame = { height: HEIGHT + top, paddingTop: top, backgroundColor: palette.background };
  return (
    <View style={[styles.bar, frame]}>
      {back}
      <Text
        {...headingLevel(1)}
        numberOfLines={1}
        style={[
          styles.title,
          back !== undefined && styles.afterBack,
          headerTitleStyle(),
          { color: palette.foreground },
        ]}
      >
        {title}
      </Text>
      <HeaderRefresh palette={palette} />
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', paddingRight: spacing.xs },
  // A long title gives way to the buttons.
  title: { flex: 1, marginHorizontal: spacing.lg, fontWeight: '600' },
  afterBack: { marginLeft: spacing.xs },
});
