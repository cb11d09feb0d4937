import { useT } from '@/data/translation';
import { useContactLinks } from '@/features/sales/contact-links';
import { Action, ActionRow, type Palette } from '@/ui';

interface ContactActionsProps {
  palette: Palette;
  phone: string | null | undefined;
  /** An address or a pair of coordinates; empty when neither is known. */
  destination: string;
}

/** The ways to the customer, handed over to the phone's own apps. */
export function ContactActions({ palette, phone, destination }: ContactActionsProps) {
  const t = useT();
  const { call, text, navigateTo } = useContactLinks();
  return (
    <ActionRow>
      <Action
        palette={palette}
        icon="call-outline"
        label={t('dashboard.call')}
        disabled={!phone}
        onPress={() => phone && call(phone)}
      />
      <Action
        palette={palette}
        icon="chatbubble-outline"
        label={t('mobile.job.message')}
        disabled={!phone}
        onPress={() => phone && text(phone)}
      />
      <Action
        palette={palette}
        icon="navigate-outline"
        label={t('mobile.job.navigate')}
        disabled={destination === ''}
        onPress={() => navigateTo(destination)}
      />
    </ActionRow>
  );
}
