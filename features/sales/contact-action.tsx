import { type Href, useRouter } from 'expo-router';
import type { ComponentProps } from 'react';
import { useT } from '@/data/translation';
import { useMay } from '@/data/use-may';
import { Action, type Palette } from '@/ui';
import { useContactLinks } from './contact-links';

const WAYS = {
  call: { icon: 'call-outline', name: 'dashboard.call' },
  text: { icon: 'chatbubble-outline', name: 'customers.detail.messages.channel.sms' },
  email: { icon: 'mail-outline', name: 'common.email' },
  navigateTo: { icon: 'navigate-outline', name: 'mobile.job.navigate' },
} as const;

interface ContactActionProps extends Partial<Pick<ComponentProps<typeof Action>, 'label' | 'onPress'>> {
  palette: Palette;
  way: keyof typeof WAYS;
  /** The number or address; without one there is nothing to press. */
  to: string | null | undefined;
}

/** One way to somebody, for the `ActionRow` of their page: by the phone's own app unless `onPress` goes elsewhere. */
export function ContactAction({ palette, way, to, ...own }: ContactActionProps) {
  const t = useT();
  const open = useContactLinks()[way];
  const { icon, name } = WAYS[way];
  return (
    <Action
      palette={palette}
      icon={icon}
      label={t(name)}
      disabled={!to}
      onPress={() => to && open(to)}
      {...own}
    />
  );
}

interface EmailActionProps extends Pick<ContactActionProps, 'palette' | 'to'> {
  /** The app's own form, made out to them. */
  form: Href;
}

/** Whoever works with customers writes in the business's mailbox, everybody else with the phone's mail program. */
export function EmailAction({ form, ...contact }: EmailActionProps) {
  const router = useRouter();
  const writesHere = useMay('customers:write');
  return (
    <ContactAction way="email" {...contact} {...(writesHere && { onPress: () => router.navigate(form) })} />
  );
}
