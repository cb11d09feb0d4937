import { translateNow } from '@/i18n';
import { ask } from '@/platform/dialogs';

interface Confirmation {
  title: string;
  message?: string;
  cancelLabel?: string;
  confirmLabel?: string;
  onConfirm: () => void;
}

/** Asks once before a step that can't be undone. */
export function confirmDestructive({
  title,
  message,
  cancelLabel,
  confirmLabel,
  onConfirm,
}: Confirmation): void {
  ask(title, message, [
    { value: 'keep', label: cancelLabel ?? translateNow('mobile.member.keepIt'), kind: 'cancel' },
    { value: 'go', label: confirmLabel ?? translateNow('common.delete'), kind: 'destructive' },
  ]).then((answer) => {
    if (answer === 'go') onConfirm();
  });
}
