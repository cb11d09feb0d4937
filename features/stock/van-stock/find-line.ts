import { fetchPickable, type PickLine, type PickPage, type PickScope } from './pick-list';
import { type HeldLine, keyOf, rowKey } from './pick-state';
import type { Lying } from './sent-line';

export const lineIn = (each: HeldLine, page?: PickPage): PickLine | undefined =>
  page?.rows.find((row) => rowKey(each.scope, row) === keyOf(each));

/** Finds something where it was seen, or wherever it has come to stand since. */
export async function findLine(
  each: HeldLine,
  read: typeof fetchPickable,
): Promise<{ scope: PickScope; found: PickLine | undefined }> {
  let { scope } = each;
  let page = await read(scope);
  if (!lineIn(each, page)) {
    scope = { ...scope, search: each.line.barcode ?? each.line.name, offset: 0 };
    page = await read(scope);
  }
  // Many may have such a name.
  while (!lineIn(each, page) && page.rows.length > 0 && scope.offset + page.rows.length < page.totalCount) {
    scope = { ...scope, offset: scope.offset + page.rows.length };
    page = await read(scope);
  }
  return { scope, found: lineIn(each, page) };
}

/** What lies in both places; the list lacks what the source has none of any more. */
export async function lyingNow({ scope, line }: HeldLine, found: PickLine | undefined): Promise<Lying> {
  if (found) return found;
  const { fromWarehouseId, toWarehouseId } = scope;
  const back = { ...scope, fromWarehouseId: toWarehouseId, toWarehouseId: fromWarehouseId };
  const there = lineIn({ scope: back, line }, await fetchPickable(back));
  return { onHandAtSource: 0, atDestination: there?.onHandAtSource ?? 0 };
}
