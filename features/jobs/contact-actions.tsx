import { useT } from '@/data/translation';
import { openLink } from '@/platform/links';
import { Action, ActionRow, type Palette, useToast } from '@/ui';

interface ContactActionsProps {
  palette: Palette;
  phone: string | null | undefined;
  /** An address or a pair of coordinates; empty when neither is known. */
  destination: string;
}

/** The ways to the customer, handed over to the phone's own apps. */
export function ContactActions({ palette, phone, destination }: ContactActionsProps) {
  const t = useT();
  const { showToast } = useToast();
  const open = (link: string) =>
    openLink(link).catch(() => showToast({ title: t('mobile.attachments.cannotOpen'), variant: 'warning' }));
  return (
    <ActionRow>
      <Action
        palette={palette}
        icon="call-outline"
        label={t('dashboard.call')}
        disabled={!phone}
        onPress={() => open(`tel:${phone}`)}
      />
      <Action
        palette={palette}
        icon="chatbubble-outline"
        label={t('mobile.job.message')}
        disabled={!phone}
        onPress={() => open(`sms:${phone}`)}
      />
      <Action
        palette={palette}
        icon="navigate-outline"
        label={t('mobile.job.navigate')}
        disabled={destination === ''}
        onPress={() => open(`geo:0,0?q=${encodeURIComponent(destination)}`)}
      />
    </ActionRow>
  );
}
