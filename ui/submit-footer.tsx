import { useContext } from 'react';
import { Text, View } from 'react-native';
import { Button } from './button';
import { confirmDestructive } from './confirm';
import { describeError } from './errors';
import { ErrorText } from './field';
import { FormButtons } from './form-buttons';
import { LatestRead } from './reading';
import { type Palette, spacing, type } from './theme';
import type { Submit } from './use-submit';

interface SubmitFooterProps<Input> {
  palette: Palette;
  submit: Submit<Input>;
  /** What the form sends; null until it is complete. */
  input: Input | null;
  /** What else is in the way. */
  problem?: Error | null;
  /** A second, quieter way to send the form. */
  other?: { label: string; input: Input | null };
  /** For one of several groups that are saved by themselves. */
  quiet?: boolean;
  /** Closes a form that has opened in its page. */
  onCancel?: () => void;
}

/** The end of a form: the button that sends it, and above it what went wrong. */
export function SubmitFooter<Input>(props: SubmitFooterProps<Input>) {
  const { palette, submit, input, problem, quiet = false, other, onCancel } = props;
  const latest = useContext(LatestRead);
  const send = {
    palette,
    label: submit.label,
    busy: submit.busy,
    disabled: input === null || !latest.isLatest,
    onPress: () => input !== null && submit.send(input),
  };
  const reason = submit.problem ?? problem ?? (latest.isLatest ? null : latest.problem);
  return (
    <>
      <ErrorText palette={palette} message={reason && describeError(reason)} />
      {onCancel ? (
        <FormButtons {...send} onCancel={onCancel} />
      ) : (
        <Button {...send} {...(quiet && { variant: 'quiet', size: 'small' })} />
      )}
      {other && (
        <Button
          variant="quiet"
          palette={palette}
          label={other.label}
          disabled={other.input === null || !latest.isLatest || submit.busy}
          onPress={() => other.input !== null && submit.send(other.input)}
        />
      )}
    </>
  );
}

interface DeleteButtonProps {
  palette: Palette;
  submit: Submit<void>;
  /** What else goes with it, or what holds it back. */
  hint?: string;
  /** What the member is asked first. */
  question: { title: string; message: string; cancelLabel?: string; confirmLabel?: string };
}

/** The end of a record's page, for those who may delete it. */
export function DeleteButton({ palette, submit, hint, question }: DeleteButtonProps) {
  return (
    <View style={{ gap: spacing.sm }}>
      {hint && <Text style={[type.caption, { color: palette.mutedForeground }]}>{hint}</Text>}
      <ErrorText palette={palette} message={submit.problem && describeError(submit.problem)} />
      <Button
        variant="danger"
        palette={palette}
        label={submit.label}
        busy={submit.busy}
        onPress={() => confirmDestructive({ ...question, onConfirm: () => submit.send() })}
      />
    </View>
  );
}
