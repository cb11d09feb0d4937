import type { ReactNode } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { type Palette, spacing, tintOn, type } from './theme';

interface NoticeProps {
  palette: Palette;
  title: string;
  body: string;
  children?: ReactNode;
}

export function Notice({ palette, title, body, children }: NoticeProps) {
  return (
    <View style={{ gap: spacing.sm, paddingHorizontal: spacing.xl }}>
      <Text role="heading" style={[type.title, { color: palette.foreground, textAlign: 'center' }]}>
        {title}
      </Text>
      <Text style={[type.body, { color: palette.mutedForeground, textAlign: 'center' }]}>{body}</Text>
      {children}
    </View>
  );
}

interface EmptyStateProps {
  palette: Palette;
  title: string;
  body: string;
  action?: ReactNode;
}

/** Takes the place of a page's content: what is missing, why, and the one thing to do about it. */
export function EmptyState({ palette, title, body, action }: EmptyStateProps) {
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.lg }}>
      <Notice palette={palette} title={title} body={body} />
      {action}
    </View>
  );
}

export function Loading({ palette }: { palette: Palette }) {
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center' }}>
      <ActivityIndicator size="large" color={tintOn(palette, palette.primary)} />
    </View>
  );
}
