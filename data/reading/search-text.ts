/**
 * Conditions for a table's `or`: any one of the columns contains the text, whatever its case. The text matches
 * as it was typed. Only a star can't be written there, as the table interface reads it as "anything": it
 * matches any one character.
 */
export function containing(text: string, ...columns: [string, ...string[]]): string {
  const literal = text.replace(/[\\%_]/g, '\\$&').replaceAll('*', '_');
  const quoted = `"%${literal.replace(/["\\]/g, '\\$&')}%"`;
  return columns.map((column) => `${column}.ilike.${quoted}`).join(',');
}
