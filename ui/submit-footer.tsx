import { useContext } from 'react';
import { Button } from './button';
import { confirmDestructive } from './confirm';
import { describeError } from './errors';
import { ErrorText } from './field';
import { LatestRead } from './reading';
import type { Palette } from './theme';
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
}

/** The end of a form: the button that sends it, and above it what went wrong. */
export function SubmitFooter<Input>(props: SubmitFooterProps<Input>) {
  const { palette, submit, input, problem, quiet = false, other } = props;
  const latest = useContext(LatestRead);
  const reason = submit.problem ?? problem ?? (latest.isLatest ? null : latest.problem);
  return (
    <>
      <ErrorText palette={palette} message={reason && describeError(reason)} />
      <Button
        palette={palette}
        label={submit.label}
        {...(quiet && { variant: 'quiet', size: 'small' })}
        busy={submit.busy}
        disabled={input === null || !latest.isLatest}
        onPress={() => input !== null && submit.send(input)}
      />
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
  /** What the member is asked first. */
  question: { title: string; message: string; cancelLabel?: string; confirmLabel?: string };
}

/** The end of a record's page, for those who may delete it. */
export function DeleteButton({ palette, submit, question }: DeleteButtonProps) {
  return (
    <>
      <ErrorText palette={palette} message={submit.problem && describeError(submit.problem)} />
      <Button
        variant="danger"
        palette={palette}
        label={submit.label}
        busy={submit.busy}
        onPress={() => confirmDestructive({ ...question, onConfirm: () => submit.send() })}
      />
    </>
  );
}
