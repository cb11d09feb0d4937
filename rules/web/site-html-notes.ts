/*
 * Looks for signs of forbidden markup in what the writer typed rather than comparing it with the
 * result. The cleaned text matters only when no sign was found: if it is shorter, one general note
 * is given.
 */
import { SITE_HTML_MAX_LENGTH } from './site-html';

/**
 * Written in lower case because the input is lowered first. The (?!\w) keeps <scripts> from
 * passing for <script>. The notes come out in this order.
 */
const NOTES: readonly [RegExp, string][] = [
  [/<script(?!\w)/, 'Removed <script> — scripts are never allowed here.'],
  [/<style(?!\w)/, 'Removed <style> — use the style attribute on an element instead.'],
  [/<(?:iframe|object|embed)(?!\w)/, 'Removed embedded frames — these cannot be included.'],
  [/<(?:form|input|button|select|textarea)(?!\w)/, 'Removed form fields — these cannot be included.'],
  [/\son[a-z]+\s*=/, 'Removed onclick and similar handlers.'],
  [/javascript:/, 'Removed javascript: links.'],
];

/** Tells the writer what the cleaning took out. */
export function describeStrippedHtml(input: string, cleaned: string): string[] {
  const html = input.toLowerCase();
  const notes = NOTES.filter(([sign]) => sign.test(html)).map(([, note]) => note);
  if (input.length > SITE_HTML_MAX_LENGTH) {
    notes.unshift(`Trimmed to ${SITE_HTML_MAX_LENGTH.toLocaleString()} characters.`);
  }
  if (notes.length > 0 || cleaned.length >= input.length) return notes;
  return ['Some markup was removed because it is not allowed here.'];
}
