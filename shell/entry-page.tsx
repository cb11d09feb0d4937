import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { useEdgeInsets } from '@/platform/safe-area';
import { headingLevel, LogoStacked, type Palette, Screen, spacing, type } from '@/ui';

interface EntryPageProps {
  palette: Palette;
  title: string;
  children: ReactNode;
}

/** What stands before the app: its name over one short form. */
export function EntryPage({ palette, title, children }: EntryPageProps) {
  const { top } = useEdgeInsets();
  return (
    <Screen
      palette={palette}
      scroll
      centred
      contentStyle={{ alignItems: 'center', paddingHorizontal: spacing.xl, paddingTop: spacing.xl + top }}
    >
      <LogoStacked palette={palette} />
      <Text
        {...headingLevel(1)}
        style={[type.body, { marginBottom: spacing.sm, textAlign: 'center', color: palette.mutedForeground }]}
      >
        {title}
      </Text>
      <View style={{ width: '100%', maxWidth: 400, gap: spacing.lg }}>{children}</View>
    </Screen>
  );
}
