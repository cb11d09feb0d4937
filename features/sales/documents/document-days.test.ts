import { afterEach, expect, test, vi } from 'vitest';
import { setTranslationLanguage } from '@/i18n';
import { documentDays } from './document-days';

afterEach(() => {
  vi.unstubAllEnvs();
  setTranslationLanguage();
});

test.each(['Europe/London', 'Asia/Tokyo', 'America/New_York'])(
  'an invoice is due on the same day wherever the phone is: %s',
  (phone) => {
    vi.stubEnv('TZ', phone);
    setTranslationLanguage('de');
    const daysOf = (madeAt: string, endsAt: string | null) => documentDays(madeAt, endsAt, 'Europe/Berlin');
    expect(daysOf('2026-12-31T23:30:00Z', '2027-01-15T22:59:59.999Z')).toEqual({
      made: '1. Jan. 2027',
      end: '15. Jan.',
    });
    expect(daysOf('2026-12-31T22:30:00Z', '2027-01-14T22:59:59.999Z')).toEqual({
      made: '31. Dez. 2026',
      end: '14. Jan. 2027',
    });
    expect(daysOf('2026-12-31T22:30:00Z', null).end).toBeNull();
  },
);
