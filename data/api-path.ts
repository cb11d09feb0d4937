/** An id as one step of a path: whatever it holds, it can't lead to another address. */
export function pathId(id: string): string {
  if (id === '' || id === '.' || id === '..') throw new Error(`Not an id: "${id}"`);
  return encodeURIComponent(id);
}
