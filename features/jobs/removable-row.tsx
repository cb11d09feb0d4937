import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  confirmDestructive,
  Icon,
  IconButton,
  type IconName,
  type Palette,
  spacing,
  Touch,
  touch,
  type,
} from '@/ui';

interface RemovableRowProps {
  palette: Palette;
  /** Tells what kind of thing it is. */
  icon?: IconName;
  name: string;
  /** What else is known; the empty ones take no line. */
  details?: readonly (string | null)[];
  amount?: string;
  onOpen?: () => void;
  /** Absent for a member who may not take it off the job. */
  removal?: {
    title: string;
    message: string;
    /** It is gone for good then. */
    isEnd?: boolean;
    /** It is being removed. */
    busy: boolean;
    onConfirm: () => void;
  };
}

/** Something recorded on the job, and the way to take it off again. */
export function RemovableRow(props: RemovableRowProps) {
  const { palette, icon, name, details = [], amount, onOpen, removal } = props;
  const t = useT();
  const remove =
    removal &&
    (() =>
      confirmDestructive({
        title: removal.title,
        message: removal.message,
        cancelLabel: t('mobile.common.keep'),
        confirmLabel: t(removal.isEnd ? 'common.delete' : 'common.remove'),
        onConfirm: removal.onConfirm,
      }));
  const facts = (
    <>
      {icon && <Icon name={icon} size={22} color={palette.mutedForeground} />}
      <View style={styles.facts}>
        <Text numberOfLines={2} style={[type.body, { color: palette.foreground }]}>
          {name}
        </Text>
        {details.map(
          (detail) =>
            detail && (
              <Text key={detail} style={[type.caption, { color: palette.mutedForeground }]}>
                {detail}
              </Text>
            ),
        )}
      </View>
      {amount !== undefined && (
        <Text style={[type.label, { color: palette.foreground, fontVariant: ['tabular-nums'] }]}>
          {amount}
        </Text>
      )}
    </>
  );
  return (
    <View style={[styles.row, removal?.busy && { opacity: 0.4 }]}>
      {onOpen || remove ? (
        <Touch
          {...(onOpen ? { 'aria-label': t('mobile.act.openName', { name }) } : { role: 'none' })}
          onPress={onOpen}
          onLongPress={remove}
          style={({ pressed }) => [styles.content, pressed && onOpen && { opacity: 0.7 }]}
        >
          {facts}
        </Touch>
      ) : (
        <View style={styles.content}>{facts}</View>
      )}
      {remove && (
        <IconButton
          palette={palette}
          icon="trash-outline"
          size={20}
          label={t(removal.isEnd ? 'mobile.act.deleteName' : 'mobile.act.removeName', { name })}
          busy={removal.busy}
          onPress={remove}
          // The icon stands at the page's edge, the room for the thumb reaches beyond.
          style={{ marginRight: -14 }}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  content: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    minHeight: touch.min,
    paddingVertical: spacing.xs,
  },
  facts: { flex: 1, minWidth: 0, gap: 2 },
});
