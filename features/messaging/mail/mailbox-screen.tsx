import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useBusinessTimezone } from '@/data/business-settings';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import type { MessageKey } from '@/i18n';
import { ListPage, OlderRows, PermittedScreen, useListView, usePalette } from '@/ui';
import { MailRow } from './mail-row';
import { MAIL_FOLDERS, type MailFolder, useMail, useMailCounts } from './mailbox';

export function EmailScreen() {
  const t = useT();
  return (
    <PermittedScreen
      title={t('common.email')}
      permission="customers:read"
      refusal={t('mobile.mailboxList.noPermission')}
    >
      <Mailbox />
    </PermittedScreen>
  );
}

const FOLDER_NAMES = {
  inbox: 'mobile.mailboxList.inbox',
  unmatched: 'mobile.mailboxList.unmatched',
  starred: 'mobile.mailboxList.starred',
  sent: 'campaigns.status.sent',
  trash: 'mobile.mailbox.trash',
} as const satisfies Record<MailFolder, MessageKey>;

/** The e-mails between the business and everybody else, which the whole office shares. */
function Mailbox() {
  const palette = usePalette();
  const t = useT();
  const router = useRouter();
  const timeZone = useBusinessTimezone();
  const mayWrite = useMay('customers:write');
  const view = useListView();
  const [folder, setFolder] = useState<MailFolder>('inbox');
  const mail = useMail(folder, view.search);
  const { data: counts } = useMailCounts();
  const write = t('mobile.mailboxList.write');
  return (
    <ListPage
      palette={palette}
      view={view}
      read={mail}
      row={(message, isLast) => (
        <MailRow
          palette={palette}
          message={message}
          timeZone={timeZone}
          last={isLast}
          onPress={() => router.navigate(`/email/${message.id}`)}
        />
      )}
      searchPlaceholder={t('mobile.mailboxList.searchPlaceholder')}
      toggles={MAIL_FOLDERS.map((name) => ({
        label: [t(FOLDER_NAMES[name]), counts?.[name] || ''].join(' ').trim(),
        active: name === folder,
        onPress: () => setFolder(name),
      }))}
      couldNotLoad={t('mobile.mailboxList.loadError')}
      noMatch={t('mobile.mailboxList.noMatchHint')}
      empty={{
        title: t(`mobile.mailboxList.empty.${folder}.title`),
        body: t(`mobile.mailboxList.empty.${folder}.body`),
      }}
      foot={<OlderRows palette={palette} read={mail} />}
      add={
        mayWrite && { href: '/email/new', label: write, invitation: folder === 'sent' ? write : undefined }
      }
    />
  );
}
