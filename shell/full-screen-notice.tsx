import type { ReactNode } from 'react';
import { View } from 'react-native';
import { Icon, type IconName, Notice, type Palette, Screen, spacing, tintOn } from '@/ui';

interface FullScreenNoticeProps {
  palette: Palette;
  icon: IconName;
  title: string;
  body: string;
  children: ReactNode;
}

/** Takes the whole app's place while it can't be used. */
export function FullScreenNotice({ palette, icon, title, body, children }: FullScreenNoticeProps) {
  return (
    <Screen palette={palette} scroll centred contentStyle={{ paddingHorizontal: 0 }}>
      <View style={{ alignItems: 'center' }}>
        <Icon name={icon} size={48} color={tintOn(palette, palette.primary)} />
      </View>
      <Notice palette={palette} title={title} body={body}>
        <View style={{ gap: spacing.md, marginTop: spacing.lg }}>{children}</View>
      </Notice>
    </Screen>
  );
}
