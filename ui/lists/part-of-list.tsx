import { type ReactNode, useState } from 'react';
import { useT } from '@/data/translation';
import { Button } from '../button';
import { type Palette, spacing } from '../theme/theme';

const STEP = 20;

interface PartOfListProps<Item> {
  palette: Palette;
  items: readonly Item[];
  /** Those that are shown from the start, however far down they stand. */
  isUrgent?: (item: Item) => boolean;
  children: (item: Item, isLast: boolean) => ReactNode;
}

/** The newest of a list that stands among other cards: all of it could be thousands of rows. */
export function PartOfList<Item>({ palette, items, isUrgent, children }: PartOfListProps<Item>) {
  const t = useT();
  const [length, setLength] = useState(STEP);
  const shown = items.filter((item, place) => place < length || isUrgent?.(item));
  const hasMore = items.length > shown.length;
  return (
    <>
      {shown.map((item, index) => children(item, !hasMore && index === shown.length - 1))}
      {hasMore && (
        <Button
          variant="quiet"
          size="small"
          palette={palette}
          label={t('activity.older')}
          style={{ margin: spacing.lg }}
          onPress={() => setLength(length + STEP)}
        />
      )}
    </>
  );
}
