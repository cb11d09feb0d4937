import type { PriceBookRow } from '@/rules';
import type { PriceBookType } from './price-book';

/** In the order in which the book shows them. */
export const ALL_TYPES: readonly PriceBookType[] = ['material', 'product', 'service', 'bundle'];

export type PriceBookLine = { id: string } & (
  | { kind: 'group'; type: PriceBookType; count: number; open: boolean }
  | { kind: 'entry'; entry: PriceBookRow; last: boolean }
);

/** The sorted rows under a heading for each type; a closed type shows its heading alone. */
export function groupIntoLines(
  rows: readonly PriceBookRow[],
  openTypes: readonly PriceBookType[],
): PriceBookLine[] {
  return ALL_TYPES.flatMap((type): PriceBookLine[] => {
    const group = rows.filter((row) => row.type === type);
    if (group.length === 0) return [];
    const open = openTypes.includes(type);
    const heading: PriceBookLine = { id: type, kind: 'group', type, count: group.length, open };
    if (!open) return [heading];
    return [
      heading,
      ...group.map((entry, index) => ({
        id: `${type}:${entry.id}`,
        kind: 'entry' as const,
        entry,
        last: index === group.length - 1,
      })),
    ];
  });
}
