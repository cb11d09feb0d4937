import { Text, View } from 'react-native';
import { inkOn, radius, spacing } from '@/ui';
import type { MailLabel } from './mailbox';

/** The office's own marks on an e-mail; nothing without any. */
export function MailLabels({ labels }: { labels: readonly MailLabel[] }) {
  if (labels.length === 0) return null;
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.xs, paddingTop: spacing.xs }}>
      {labels.map(({ id, name, color }) => (
        <View
          key={id}
          style={{
            maxWidth: '100%',
            paddingHorizontal: spacing.sm,
            paddingVertical: 2,
            borderRadius: radius.sm,
            backgroundColor: color,
          }}
        >
          <Text numberOfLines={1} style={{ fontSize: 12, fontWeight: '600', color: inkOn(color, '#ffffff') }}>
            {name}
          </Text>
        </View>
      ))}
    </View>
  );
}
