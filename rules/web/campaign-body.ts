import { escapeHtml, sanitizeSiteHtml } from './site-html';

/** Looks only at what stands before the last ">": what begins behind it never ends. */
const holdsOpeningTag = (body: string) =>
  /<[a-z][a-z\d]*[\s>]/i.test(body.slice(0, body.lastIndexOf('>') + 1));

/** A campaign's body as HTML, whether it was written so or as plain text. */
export function campaignBodyToHtml(body: string): string {
  return sanitizeSiteHtml(holdsOpeningTag(body) ? body : paragraphs(body));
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
