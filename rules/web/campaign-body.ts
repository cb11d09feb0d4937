import { escapeHtml, sanitizeSiteHtml } from './site-html';

const OPENING_TAG = /<[a-z][a-z\d]*(?:\s[^>]*)?>/i;

/** A campaign's body as HTML, whether it was written so or as plain text. */
export function campaignBodyToHtml(body: string): string {
  return sanitizeSiteHtml(OPENING_TAG.test(body) ? body : paragraphs(body));
}

function paragraphs(text: string): string {
  return text
    .replaceAll('\r\n', '\n')
    .split(/\n{2,}/)
    .map((paragraph) => paragraph.trim())
    .filter((paragraph) => paragraph !== '')
    .map((paragraph) => `<p>${escapeHtml(paragraph).replaceAll('\n', '<br />')}</p>`)
    .join('');
}
