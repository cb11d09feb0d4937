export function slugify(text: string): string {
  return text
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

export function initials(name: string): string {
  const words = name.split(/\s+/).filter(Boolean).slice(0, 2);
  return words.map(([first = '']) => first.toUpperCase()).join('');
}

export const twoDigits = (number: number): string => String(number).padStart(2, '0');

/** The text's first UTF-16 units, without half an emoji at the end: the database refuses such a text. */
export function firstUnits(text: string, length: number): string {
  return text.slice(0, length).replace(/[\uD800-\uDBFF]$/, '');
}

/** Cuts a longer text so that it keeps within the maximum with its "…". */
export function truncate(text: string, maximum: number): string {
  return text.length > maximum ? `${firstUnits(text, Math.max(maximum - 1, 0))}…` : text;
}
