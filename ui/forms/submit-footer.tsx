import { useContext, useLayoutEffect, useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { answerWithin } from '@/data/answer-within';
import { useIsOnline } from '@/data/connectivity';
import { describeError } from '@/data/describe-error';
import { useT } from '@/data/translation';
import type { MessageKey } from '@/i18n';
import { Button } from '../button';
import { confirmDestructive } from '../confirm';
import { LatestRead } from '../reading';
import { type Palette, spacing, type } from '../theme/theme';
import { ErrorText } from './field';
import { FormButtons } from './form-buttons';
import type { Submit } from './use-submit';

interface SubmitFooterProps<Input> {
  palette: Palette;
  submit: Submit<Input>;
  /** What the form sends; null until it is complete. */
  input: Input | null;
  /** What else is in the way. */
  problem?: Error | null;
  /** What the member has yet to put right; told once they try to send the form. */
  missing?: MessageKey | null;
  /** A second, quieter way to send the form. */
  other?: { label: string; input: Input | null };
  /** The service takes the page's record as a whole: what colleagues have changed since it was read stays. */
  replaces?: boolean;
  /** For one of several groups that are saved by themselves. */
  quiet?: boolean;
  /** Closes a form that has opened in its page. */
  onCancel?: () => void;
}

/** The end of a form: the button that sends it, and above it what went wrong. */
export function SubmitFooter<Input>(props: SubmitFooterProps<Input>) {
  const { palette, input, problem, missing = null, replaces = false, quiet = false, other, onCancel } = props;
  const t = useT();
  const latest = useContext(LatestRead);
  const [wasTried, setTried] = useState(false);
  const overLatest = useSubmitOverLatest(props);
  const submit = replaces ? overLatest : props.submit;
  const send = {
    palette,
    label: submit.label,
    busy: submit.busy,
    disabled: input === null || !latest.isLatest,
    onPress() {
      // A form that is empty once it has been sent must not complain of that while it closes.
      setTried(missing !== null);
      if (input !== null && missing === null) submit.send(input);
    },
  };
  const reason = submit.problem ?? problem ?? (latest.isLatest ? null : latest.problem);
  return (
    <>
      <ErrorText
        palette={palette}
        message={wasTried && missing ? t(missing) : reason && describeError(reason)}
      />
      {onCancel ? (
        <FormButtons {...send} onCancel={onCancel} />
      ) : (
        <Button {...send} {...(quiet && { variant: 'quiet', size: 'small' })} />
      )}
      {/* A form that can be kept in two ways has a place of its own for this. */}
      {!other && <DiscardButton palette={palette} submit={submit} />}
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

interface DiscardButtonProps {
  palette: Palette;
  submit: Pick<Submit<never>, 'discard' | 'busy'>;
}

/** For a form that has come back with what was left in it. */
export function DiscardButton({ palette, submit: { discard, busy } }: DiscardButtonProps) {
  const t = useT();
  if (!discard) return null;
  return (
    <Button
      variant="quiet"
      palette={palette}
      label={t('mobile.waiting.discard')}
      // Stays, so that it doesn't come to lie where the button above was pressed.
      disabled={busy}
      onPress={() =>
        confirmDestructive({
          title: t('mobile.waiting.discardConfirm'),
          confirmLabel: t('mobile.waiting.discard'),
          onConfirm: discard,
        })
      }
    />
  );
}

const PATIENCE = 2000;

/** Reads the record once more, and sends the form as it lies over that; on a poor signal, as the member saw it. */
function useSubmitOverLatest<Input>({ submit, input, missing }: SubmitFooterProps<Input>): Submit<Input> {
  const { records, readAgain } = useContext(LatestRead);
  const isOnline = useIsOnline();
  const [isReading, setReading] = useState(false);
  const drawn = useRef({ input, missing, records });
  useLayoutEffect(() => {
    drawn.current = { input, missing, records };
  });

  async function send(seen: Input) {
    setReading(true);
    if (isOnline) await answerWithin(PATIENCE, readAgain(), undefined);
    // The form is drawn anew first.
    await new Promise((resolve) => setTimeout(resolve));
    setReading(false);
    const now = drawn.current;
    // Over the same record only the member's typing has gone on, and may be half-way.
    const isSame = now.records.every((record, place) => record === records[place]);
    submit.send(isSame || now.input === null || now.missing ? seen : now.input);
  }
  return { ...submit, busy: submit.busy || isReading, send: (seen) => void send(seen) };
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
