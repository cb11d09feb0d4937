import { useT } from '@/data/translation';
import { openLink } from '@/platform/links';
import { useToast } from '@/ui';

/**
 * The first number in the text, with the pauses before an extension. Customers write their own details: what else
 * stands there could be a code that diverts the phone's calls, or words to send along.
 */
const numberIn = (phone: string): string => /[+(]*\p{Nd}[\p{Nd}\s+(),./-]*/u.exec(phone)?.[0] ?? '';

/** Hands a number or a place over to the phone's own apps. */
export function useContactLinks() {
  const t = useT();
  const { showToast } = useToast();
  const open = (link: string) =>
    openLink(link).catch(() => showToast({ title: t('mobile.attachments.cannotOpen'), variant: 'warning' }));
  return {
    call: (phone: string) => open(`tel:${numberIn(phone)}`),
    // A comma would add a second receiver.
    text: (phone: string) => open(`sms:${numberIn(phone).replace(/,.*/s, '')}`),
    email: (address: string) => open(`mailto:${encodeURIComponent(address).replace('%40', '@')}`),
    /** To an address or a pair of coordinates. */
    navigateTo: (destination: string) => open(`geo:0,0?q=${encodeURIComponent(destination)}`),
  };
}
