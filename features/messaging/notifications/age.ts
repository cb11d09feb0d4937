import { inEnglish } from '@/data/translation';
import { translateNow } from '@/i18n';
import { MINUTE_MS } from '@/rules';
import { formatDate } from '@/ui';

/** How long ago something was, as "5m", "2h" or "3d"; its day after a week. */
export function ageOf(instant: string, now = Date.now()): string {
  const elapsed = now - Date.parse(instant);
  if (Number.isNaN(elapsed)) return '';
  const minutes = Math.round(elapsed / MINUTE_MS);
  if (minutes < 1) return inEnglish('now', translateNow('mobile.waiting.justNow'));
  if (minutes < 60) {
    return inEnglish(`${minutes}m`, translateNow('mobile.duration.agoMinutes', { count: minutes }));
  }
  const hours = Math.round(minutes / 60);
  if (hours < 24) return inEnglish(`${hours}h`, translateNow('mobile.duration.agoHours', { count: hours }));
  const days = Math.round(hours / 24);
  return days < 7
    ? inEnglish(`${days}d`, translateNow('mobile.duration.agoDays', { count: days }))
    : formatDate(instant, { year: 'never' });
}
