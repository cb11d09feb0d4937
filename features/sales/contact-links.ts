import { useT } from '@/data/translation';
import { openLink } from '@/platform/links';
import { useToast } from '@/ui';

/** Hands a number or a place over to the phone's own apps. */
export function useContactLinks() {
  const t = useT();
  const { showToast } = useToast();
  const open = (link: string) =>
    openLink(link).catch(() => showToast({ title: t('mobile.attachments.cannotOpen'), variant: 'warning' }));
  return {
    call: (phone: string) => open(`tel:${phone}`),
    text: (phone: string) => open(`sms:${phone}`),
    email: (address: string) => open(`mailto:${address}`),
    /** To an address or a pair of coordinates. */
    navigateTo: (destination: string) => open(`geo:0,0?q=${encodeURIComponent(destination)}`),
  };
}
