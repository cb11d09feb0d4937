import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  confirmDestructive,
  IconButton,
  type Palette,
  type Sender,
  spacing,
  touch,
  type,
  useSubmit,
} from '@/ui';

interface EntryRowProps {
  palette: Palette;
  title: string;
  subtitle?: string | null;
  /** These stand at the end of the subtitle's line, and leave the title its own. */
  badge?: ReactNode;
  meta?: string | null;
  /** The button that takes it away, for those who may. */
  removal?: ReactNode;
}

/** Something that was written down about a unit or a vehicle; it leads nowhere. */
export function EntryRow({ palette, title, subtitle, badge, meta, removal }: EntryRowProps) {
  const quiet = [type.caption, { color: palette.mutedForeground }];
  return (
    <View style={[styles.row, { borderTopColor: palette.border }]}>
      <View style={styles.texts}>
        <Text style={[type.body, { color: palette.foreground }]}>{title}</Text>
        {(subtitle || meta || badge) && (
          <View style={styles.line}>
            <Text style={[quiet, styles.grow, styles.tabular]}>{subtitle}</Text>
            {meta && <Text style={[quiet, styles.tabular]}>{meta}</Text>}
            {badge}
          </View>
        )}
      </View>
      {removal}
    </View>
  );
}

interface RemoveButtonProps {
  palette: Palette;
  label: string;
  question: { title: string; message: string };
  write: Sender<string, unknown>;
  /** Names the entry to the write. */
  id: string;
}

/** Deletes one entry after asking. Every row has a write of its own, so that several can be on their way. */
export function RemoveButton({ palette, label, question, write, id }: RemoveButtonProps) {
  const t = useT();
  const remove = useSubmit(write, {
    label,
    done: () => null,
    couldNot: t('mobile.customer.couldNotDeleteAddress'),
  });
  return (
    <IconButton
      palette={palette}
      icon="trash-outline"
      size={20}
      label={label}
      busy={remove.busy}
      onPress={() => confirmDestructive({ ...question, onConfirm: () => remove.send(id) })}
      // The icon stands in line with the card's content, the room for the thumb reaches to the card's edge.
      style={{ marginRight: -14 }}
    />
  );
}

const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: touch.min,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
  texts: { flex: 1, gap: 2, paddingVertical: spacing.sm },
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
  grow: { flex: 1, minWidth: 0 },
  tabular: { fontVariant: ['tabular-nums'] },
});
