/*
 * Checks which link useContactLinks hands to openLink when a number or email address carries more
 * than itself. The hook runs outside a component here, which works because plain functions stand
 * in for the hooks it calls.
 */
import { expect, test, vi } from 'vitest';
import { openLink } from '@/platform/links';
import { useContactLinks } from './contact-links';

vi.mock('@/data/translation', () => ({ useT: vi.fn() }));
vi.mock('@/ui', () => ({ useToast: () => ({}) }));
// It has to return a promise, since the hook calls catch on the result.
vi.mock('@/platform/links', () => ({ openLink: vi.fn(async () => undefined) }));

// In the second case the match begins at the first digit and ends before the next asterisk, which
// leaves "21".
test.each([
  ['call', '+44 (0)1632 960147,12', 'tel:+44 (0)1632 960147,12'],
  ['call', '**21*0900123456%23', 'tel:21'],
  ['text', '07700 900123?body=Yes', 'sms:07700 900123'],
  ['text', '07700 900123,0900 123456', 'sms:07700 900123'],
  ['email', 'ada+site@larkmoor.example', 'mailto:ada%2Bsite@larkmoor.example'],
  ['email', 'ada@larkmoor.example?bcc=eve@x.example', 'mailto:ada@larkmoor.example%3Fbcc%3Deve%40x.example'],
] as const)('to %s "%s" hands over the number or address alone', (way, to, link) => {
  useContactLinks()[way](to);
  expect(openLink).toHaveBeenLastCalledWith(link);
});
