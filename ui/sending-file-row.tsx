import { ActivityIndicator, Text, View } from 'react-native';
import type { FileSending, SendingFile } from '@/data/sending/use-file-sending';
import { useT } from '@/data/translation';
import { Button } from './button';
import { ErrorText } from './forms/field';
import { type Palette, spacing, touch, type } from './theme/theme';

interface SendingFilesProps {
  palette: Palette;
  sending: Pick<FileSending, 'files' | 'tryAgain' | 'drop'>;
  /** What a file is called here, if not by its own name. */
  nameOf?: (file: SendingFile) => string;
}

/** The files of a place that the service has not got. */
export const SendingFiles = ({ palette, sending, nameOf = ({ name }) => name }: SendingFilesProps) =>
  sending.files.map((file) => (
    <SendingFileRow
      key={file.id}
      palette={palette}
      name={nameOf(file)}
      status={file.status}
      error={file.error}
      onTryAgain={() => sending.tryAgain(file.id)}
      onRemove={() => sending.drop(file.id)}
    />
  ));

interface SendingFileRowProps {
  palette: Palette;
  /** Absent where the file itself is shown above. */
  name?: string;
  status: SendingFile['status'];
  /** Why it has not arrived. */
  error?: string;
  onTryAgain: () => void;
  onRemove: () => void;
}

/** A file on its way to the service. One that has not arrived stays, with what can be done about it. */
export function SendingFileRow({ palette, name, status, error, onTryAgain, onRemove }: SendingFileRowProps) {
  const t = useT();
  const isStuck = error !== undefined && status !== 'sending';
  const action = (label: string, onPress: () => void) => (
    <Button variant="quiet" size="small" palette={palette} label={label} onPress={onPress} />
  );
  return (
    <View style={{ gap: spacing.sm, paddingVertical: spacing.sm }}>
      {name !== undefined && (
        <View
          aria-busy={status === 'sending'}
          style={{
            flexDirection: 'row',
            alignItems: 'center',
            gap: spacing.sm,
            minHeight: isStuck ? 0 : touch.min,
          }}
        >
          <Text numberOfLines={2} style={[type.body, { flex: 1, color: palette.foreground }]}>
            {name}
          </Text>
          {status === 'sending' && <ActivityIndicator color={palette.mutedForeground} />}
          {status === 'waiting' && !isStuck && action(t('common.remove'), onRemove)}
        </View>
      )}
      {isStuck && (
        <>
          <ErrorText palette={palette} message={error} />
          <View style={{ flexDirection: 'row', gap: touch.gap }}>
            {action(t('common.errorPage.retry'), onTryAgain)}
            {action(t('common.remove'), onRemove)}
          </View>
        </>
      )}
    </View>
  );
}
