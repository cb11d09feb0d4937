import { useT } from '@/data/translation';
import { Badge, type Palette } from '@/ui';

export function StatusBadge({ palette, isOpen }: { palette: Palette; isOpen: boolean }) {
  const t = useT();
  return isOpen ? (
    <Badge palette={palette} label={t('estimates.stats.open')} />
  ) : (
    <Badge palette={palette} label={t('mobile.support.closed')} tone="success" />
  );
}
