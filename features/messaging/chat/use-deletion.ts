import { useT } from '@/data/translation';
import { confirmDestructive, useSubmit } from '@/ui';
import { type ChatConversation, useDeleteChannel } from './conversations';

/** The way to delete a conversation; `leave` closes the page of one that is gone. */
export function useDeletion(leave?: () => void) {
  const t = useT();
  const submit = useSubmit(useDeleteChannel(), {
    label: t('mobile.message.deleteTitle'),
    done: (_id, { displayName }: ChatConversation) => ({
      title: t('mobile.message.deleted'),
      description: displayName,
    }),
    leave,
    couldNot: t('mobile.message.deleteError'),
  });
  return {
    busy: submit.busy,
    ask: (conversation: ChatConversation, onConfirm?: () => void) =>
      confirmDestructive({
        title: t('mobile.message.deleteConfirm'),
        message: t('mobile.message.deleteBody', { name: conversation.displayName }),
        cancelLabel: t('maintenancePlans.agreement.keepIt'),
        onConfirm() {
          onConfirm?.();
          submit.send(conversation);
        },
      }),
  };
}
