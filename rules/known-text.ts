/** The member of the list that a value names, surrounding spaces aside; null when it names none. */
export function knownText<Text extends string>(list: readonly Text[], value: unknown): Text | null {
  return typeof value === 'string' ? (list.find((known) => known === value.trim()) ?? null) : null;
}
