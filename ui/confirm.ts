import { translateNow } from '@/i18n';
import { ask } from '@/platform/dialogs';

interface Confirmation {
  title: string;
  message?: string;
  cancelLabel?: string;
  confirmLabel?: string;
  onConfirm: () => void;
}

const asking =
  (kind: 'default' | 'destructive') =>
  ({ title, message, cancelLabel, confirmLabel, onConfirm }: Confirmation): void => {
    ask(title, message, [
      { value: 'keep', label: cancelLabel ?? translateNow('mobile.member.keepIt'), kind: 'cancel' },
      { value: 'go', label: confirmLabel ?? translateNow('common.delete'), kind },
    ]).then((answer) => {
      if (answer === 'go') onConfirm();
    });
  };

/** Asks once before something is taken away for good. */
export const confirmDestructive = asking('destructive');

/** Asks once before the usual next step, when it can't be taken back. */
export const confirmStep = asking('default');
