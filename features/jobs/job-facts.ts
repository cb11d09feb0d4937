import type { Translator } from '@/i18n';
import { HOUR_MS } from '@/rules';
import { formatDate, formatTime } from '@/ui';
import type { JobDetail } from './job-detail';

/** An end that is further away belongs to another day's work, not to the night after the first. */
const A_NIGHT = 12 * HOUR_MS;

/** When the work is planned, on the device's clocks. */
export function scheduleText(
  { scheduledStart, scheduledEnd }: Pick<JobDetail, 'scheduledStart' | 'scheduledEnd'>,
  t: Translator,
): string {
  const from = formatTime(scheduledStart);
  if (!from) return t('mobile.member.notScheduled');
  const day = dayText(scheduledStart);
  const to = formatTime(scheduledEnd);
  if (!to) return t('mobile.jobDetail.windowStart', { day, from });
  const lastDay = dayText(scheduledEnd);
  const isLong = Date.parse(scheduledEnd ?? '') - Date.parse(scheduledStart ?? '') > A_NIGHT;
  return isLong && lastDay !== day
    ? `${day}, ${from} – ${lastDay}, ${to}`
    : t('mobile.jobDetail.window', { day, from, to });
}

const dayText = (instant: string | null) =>
  formatDate(instant, { weekday: 'long', month: 'long', year: 'never' });

type Site = JobDetail['property'];

export function addressLines(site: Site | undefined): string[] {
  const { line1, line2, city, postalCode } = site?.address ?? {};
  const town = [city, postalCode].filter(Boolean).join(' ');
  return [site?.label, line1, line2, town].flatMap((line) => (line?.trim() ? [line] : []));
}

/** What a map is asked for: the place itself where it is known, else its address; empty without either. */
export function destinationOf(site: Site | undefined): string {
  const { lat, lng } = site?.address ?? {};
  if (lat !== undefined && lng !== undefined) return `${lat},${lng}`;
  return addressLines(site).join(', ');
}
