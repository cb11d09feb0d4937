import { View } from 'react-native';
import { useT } from '@/data/translation';
import { ask } from '@/platform/dialogs';
import { IconButton, type Palette, useSubmit, useWayBack } from '@/ui';
import { useSetMailFlags } from './mail-writes';
import type { MailMessage } from './mailbox';

interface MailToolsProps {
  palette: Palette;
  message: MailMessage;
}

/** Where an e-mail is kept: with the starred ones, or in the bin. */
export const MailTools = (props: MailToolsProps) => (
  <View style={{ flexDirection: 'row' }}>
    <Star {...props} />
    <Bin {...props} />
  </View>
);

function Star({ palette, message: { id, starred } }: MailToolsProps) {
  const t = useT();
  const label = t(starred ? 'mobile.mailbox.unstar' : 'mobile.mailbox.star');
  const star = useSubmit(useSetMailFlags(id), { label, done: () => null, couldNot: label });
  return (
    <IconButton
      palette={palette}
      icon={starred ? 'star' : 'star-outline'}
      label={label}
      color={starred ? palette.warning : palette.foreground}
      busy={star.busy}
      onPress={() => star.send({ starred: !starred })}
    />
  );
}

/** Moves the e-mail to the bin, or takes it out again. */
function Bin({ palette, message }: MailToolsProps) {
  const t = useT();
  const goBack = useWayBack('/email');
  const flags = useSetMailFlags(message.id);
  const discard = useSubmit(flags, {
    label: t('mobile.mailbox.trash'),
    done: () => ({ title: t('mobile.mailbox.movedToTrash'), variant: 'success' }),
    couldNot: t('mobile.mailbox.trash'),
    leave: goBack,
  });
  const restore = useSubmit(flags, {
    label: t('mobile.mailbox.restore'),
    done: () => ({ title: t('mobile.mailbox.restored'), variant: 'success' }),
    couldNot: t('mobile.mailbox.restore'),
  });

  const cancel = { value: 'cancel', label: t('common.cancel'), kind: 'cancel' } as const;
  const askToDiscard = async () => {
    const move = { value: 'move', label: t('warehouses.transfer.move'), kind: 'destructive' } as const;
    const [title, body] = [t('mobile.mailbox.trashConfirm'), t('mobile.mailbox.trashBody')];
    if ((await ask(title, body, [cancel, move])) === 'move') discard.send({ deleted: true });
  };
  const askToRestore = async () => {
    const back = { value: 'back', label: restore.label } as const;
    const [title, body] = [t('mobile.mailbox.restoreConfirm'), t('mobile.mailbox.restoreBody')];
    if ((await ask(title, body, [cancel, back])) === 'back') restore.send({ deleted: false });
  };

  // On the way out the page still shows where the e-mail was.
  const isInBin = message.deleted && !discard.busy;
  return (
    <IconButton
      palette={palette}
      icon={isInBin ? 'arrow-undo-circle-outline' : 'trash-outline'}
      label={isInBin ? restore.label : discard.label}
      color={palette.foreground}
      busy={discard.busy || restore.busy}
      onPress={() => void (isInBin ? askToRestore() : askToDiscard())}
    />
  );
}
