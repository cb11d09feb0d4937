export interface SortState {
  column: string;
  direction: 'asc' | 'desc';
}

/** The order that a page's address asks for, when its list can be sorted so. */
export function resolveSort(
  params: Partial<Record<string, string>>,
  columns: readonly string[],
  fallback: SortState | null,
): SortState | null {
  const { sort: column, dir } = params;
  if (!column || !columns.includes(column)) return fallback;
  return { column, direction: dir === 'desc' ? 'desc' : 'asc' };
}

/** A heading that is picked again and again sorts up, down and no more. */
export function nextSort(column: string, current: SortState | null): SortState | null {
  if (current?.column !== column) return { column, direction: 'asc' };
  return current.direction === 'asc' ? { column, direction: 'desc' } : null;
}

/** Changes the parameters in place; a new order starts at the first page. */
export function applySortParams(params: URLSearchParams, sort: SortState | null): URLSearchParams {
  params.delete('page');
  if (sort) {
    params.set('sort', sort.column);
    params.set('dir', sort.direction);
  } else {
    params.delete('sort');
    params.delete('dir');
  }
  return params;
}
