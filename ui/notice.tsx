/*
 * Holds what a page shows when it has no content: a centred message, the same message with an
 * action below it, and a sign of waiting. The message is the shared part, which the empty state
 * wraps and centres on the page.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, Text, View } from 'react-native';
import { translateNow } from '@/i18n';
import { headingLevel } from './heading-level';
import { type Palette, spacing, tintOn, type } from './theme/theme';

interface NoticeProps {
  palette: Palette;
  title: string;
  body: string;
  /**
   * Stands below the body, inside the same padding.
   */
  children?: ReactNode;
}

export function Notice({ palette, title, body, children }: NoticeProps) {
  // An empty body is left out altogether, as an empty text would still take up a gap of its own.
  return (
    <View style={{ maxWidth: '100%', gap: spacing.sm, paddingHorizontal: spacing.xl }}>
      <Text {...headingLevel(2)} style={[type.title, { color: palette.foreground, textAlign: 'center' }]}>
        {title}
      </Text>
      {body !== '' && (
        <Text style={[type.body, { color: palette.mutedForeground, textAlign: 'center' }]}>{body}</Text>
      )}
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

/** What comes sooner than this needs no sign of waiting, which would only flicker. */
const PATIENCE_MS = 300;

/**
 * Fills the page from the start but stays blank for the first 300 ms, so content that arrives
 * sooner replaces it without a spinner.
 */
export function Loading({ palette }: { palette: Palette }) {
  const [isLong, setLong] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLong(true), PATIENCE_MS);
    // Loading often ends before the time is up; the timer must not set state after that.
    return () => clearTimeout(timer);
  }, []);
  return (
    <View style={{ flex: 1, alignItems: 'center', justifyContent: 'center' }}>
      {isLong && (
        <ActivityIndicator
          size="large"
          aria-label={translateNow('common.loading')}
          color={tintOn(palette, palette.primary)}
        />
      )}
    </View>
  );
}
