import { StyleSheet, Text, View } from 'react-native';
import { useT } from '@/data/translation';
import {
  confirmDestructive,
  Heading,
  IconButton,
  type Palette,
  spacing,
  tintOn,
  touch,
  type,
  useSubmit,
} from '@/ui';

interface ListHeadingProps {
  palette: Palette;
  list: { id: string; name: string };
  done: number;
  total: number;
  /** Absent for a member who may not take it off the job. */
  removal?: {
    write: { mutateAsync: (list: { id: string; name: string }) => Promise<unknown>; error: Error | null };
    title: string;
    message: string;
  };
}

/** A checklist's or safety form's name, how far it is, and the way to take it off the job. */
export function ListHeading({ palette, list, done, total, removal }: ListHeadingProps) {
  const t = useT();
  const isDone = total > 0 && done === total;
  return (
    <View style={styles.line}>
      <Heading palette={palette} style={styles.name}>
        {list.name}
      </Heading>
      <Text
        style={[
          type.label,
          {
            color: isDone ? tintOn(palette, palette.primary) : palette.mutedForeground,
            fontVariant: ['tabular-nums'],
          },
        ]}
      >
        {t('dashboard.guide.progress', { n: done, total })}
      </Text>
      {removal && <TakeOff palette={palette} list={list} removal={removal} />}
    </View>
  );
}

type TakeOffProps = Pick<ListHeadingProps, 'palette' | 'list'> & Required<Pick<ListHeadingProps, 'removal'>>;

function TakeOff({ palette, list, removal }: TakeOffProps) {
  const t = useT();
  const { name } = list;
  const label = t('mobile.act.takeOffJob', { name });
  const submit = useSubmit(removal.write, {
    label,
    done: () => ({ title: t('mobile.act.nameRemoved', { name }), variant: 'neutral' }),
    couldNot: label,
  });
  const ask = () =>
    confirmDestructive({
      title: removal.title,
      message: removal.message,
      cancelLabel: t('maintenancePlans.agreement.keepIt'),
      confirmLabel: t('common.remove'),
      onConfirm: () => submit.send(list),
    });
  return (
    <IconButton
      palette={palette}
      icon="close"
      label={label}
      busy={submit.busy}
      onPress={ask}
      // The icon stands at the page's edge, the room for the thumb reaches beyond.
      style={{ marginRight: -13 }}
    />
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, minHeight: touch.min },
  name: { flex: 1 },
});
