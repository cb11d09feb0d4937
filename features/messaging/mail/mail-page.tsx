import { useLocalSearchParams } from 'expo-router';
import type { ReactNode } from 'react';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { type Palette, ReadPage, usePalette } from '@/ui';
import { type MailMessage, useMailMessage } from './mailbox';

interface MailPageProps {
  children: (message: MailMessage, palette: Palette) => ReactNode;
}

/** A page about the e-mail that its address names. */
export function MailPage({ children }: MailPageProps) {
  const palette = usePalette();
  const t = useT();
  const { id } = useLocalSearchParams<{ id: string }>();
  return (
    <ReadPage
      key={id}
      palette={palette}
      read={useMailMessage(id)}
      couldNotLoad={t('mobile.plan.loadError')}
      missing={{ title: t('mobile.emailJob.notHere'), body: t('mobile.emailJob.gone') }}
    >
      {(message) => children(message, palette)}
    </ReadPage>
  );
}

/** What somebody is told who may not write e-mails: many may still read them. */
export function useWritingRefusal(): string {
  const t = useT();
  return t(useMay('customers:read') ? 'mobile.message.cannotSend' : 'mobile.mailboxList.noPermission');
}
