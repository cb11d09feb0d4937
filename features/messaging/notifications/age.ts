import { formatDate } from '@/ui';

const MINUTE = 60_000;

/** How long ago something was, as "5m", "2h" or "3d"; its day after a week. */
export function ageOf(instant: string, now = Date.now()): string {
  const elapsed = now - Date.parse(instant);
  if (Number.isNaN(elapsed)) return '';
  const minutes = Math.round(elapsed / MINUTE);
  if (minutes < 1) return 'now';
  if (minutes < 60) return `${minutes}m`;
  const hours = Math.round(minutes / 60);
  if (hours < 24) return `${hours}h`;
  const days = Math.round(hours / 24);
  return days < 7 ? `${days}d` : formatDate(instant, { year: 'never' });
}
