import { View } from 'react-native';
import { type Palette, spacing, Tag } from '@/ui';
import type { MailLabel } from './mailbox';

interface MailLabelsProps {
  palette: Palette;
  labels: readonly MailLabel[];
}

/** The office's own marks on an e-mail; nothing without any. */
export function MailLabels({ palette, labels }: MailLabelsProps) {
  if (labels.length === 0) return null;
  return (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: spacing.xs, paddingTop: spacing.xs }}>
      {labels.map(({ id, name, color }) => (
        <Tag key={id} palette={palette} label={name} color={color} />
      ))}
    </View>
  );
}
