import type { ComponentProps, ReactNode } from 'react';
import { View } from 'react-native';
import { useEdgeInsets } from '@/platform/safe-area';
import { Icon, type IconName, Notice, type Palette, Screen, spacing, tintOn } from '@/ui';

interface FullScreenNoticeProps {
  palette: Palette;
  icon?: IconName;
  title: string;
  body: string;
  /** What can be done about it, each thing on its own line. */
  children: ReactNode;
  /** For a notice that may pass: a pull takes another look. */
  refreshControl?: ComponentProps<typeof Screen>['refreshControl'];
}

/** Takes the whole app's place while it can't be used. */
export function FullScreenNotice({
  palette,
  icon,
  title,
  body,
  children,
  refreshControl,
}: FullScreenNoticeProps) {
  const { top } = useEdgeInsets();
  return (
    <Screen
      palette={palette}
      scroll
      centred
      refreshControl={refreshControl}
      contentStyle={{ paddingHorizontal: 0, paddingTop: spacing.xl + top }}
    >
      {icon && (
        <View style={{ alignItems: 'center' }}>
          <Icon name={icon} size={48} color={tintOn(palette, palette.primary)} />
        </View>
      )}
      <Notice palette={palette} title={title} body={body}>
        <View style={{ gap: spacing.md, marginTop: spacing.lg }}>{children}</View>
      </Notice>
    </Screen>
  );
}
