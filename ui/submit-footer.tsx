import { Button } from './button';
import { describeError } from './errors';
import { ErrorText } from './field';
import type { Palette } from './theme';

interface SubmitFooterProps {
  palette: Palette;
  label: string;
  busy: boolean;
  disabled: boolean;
  /** Why the form could not be sent, or can't be. */
  problem: Error | null;
  onPress: () => void;
}

/** The end of a form: the button that sends it, and above it what went wrong. */
export function SubmitFooter({ palette, problem, ...button }: SubmitFooterProps) {
  return (
    <>
      <ErrorText palette={palette} message={problem && describeError(problem)} />
      <Button palette={palette} {...button} />
    </>
  );
}
