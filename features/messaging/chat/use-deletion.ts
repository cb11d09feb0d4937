import { useT } from '@/data/translation';
import { confirmDestructive, useSubmit } from '@/ui';
import { type ChatConversation, useDeleteChannel } from './conversations';

/** The way to delete a conversation; `leave` gets the id of one that is gone. */
export function useDeletion(leave: (channelId: string) => void) {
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
    ask: (conversation: ChatConversation) =>
      confirmDestructive({
        title: t('mobile.message.deleteConfirm'),
        message: t('mobile.message.deleteBody', { name: conversation.displayName }),
        cancelLabel: t('maintenancePlans.agreement.keepIt'),
        onConfirm: () => submit.send(conversation),
      }),
  };
}
