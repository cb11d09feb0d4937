import { type DefaultTreeAdapterTypes, defaultTreeAdapter, parseFragment } from 'parse5';
import { SITE_HTML_OPTIONS } from './site-html-options';

export const SITE_HTML_MAX_LENGTH = 20_000;

type Node = DefaultTreeAdapterTypes.ChildNode;
type Element = DefaultTreeAdapterTypes.Element;

/** Elements whose content is no text of the page: it goes with them. */
const WITHOUT_TEXT = new Set(
  'script style title textarea option iframe noembed noframes xmp plaintext'.split(' '),
);
const VOID_ELEMENTS = new Set(['br', 'hr', 'img']);

const escapeText = (text: string) =>
  text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;');

export const escapeHtml = (text: string) => escapeText(text).replaceAll('"', '&quot;');

/**
 * Writes the page anew from what was read of it: allowed elements with allowed attributes, and text. So it
 * doesn't matter how a browser would have read the original.
 */
export function sanitizeSiteHtml(html: string): string {
  const written = insideHtmlElement(html.slice(0, SITE_HTML_MAX_LENGTH));
  // What is still to be written, last first: elements can be nested too deeply for recursion.
  const pending: (Node | string)[] = readNodes(written).reverse();
  let cleaned = '';
  for (let next = pending.pop(); next !== undefined; next = pending.pop()) {
    if (typeof next === 'string') {
      cleaned += next;
    } else if ('value' in next) {
      cleaned += escapeText(next.value);
    } else if ('tagName' in next && !WITHOUT_TEXT.has(next.tagName)) {
      const isAllowed = SITE_HTML_OPTIONS.allowedElements.has(next.tagName);
      if (isAllowed) cleaned += openingTag(next);
      if (isAllowed && !VOID_ELEMENTS.has(next.tagName)) pending.push(`</${next.tagName}>`);
      pending.push(...next.childNodes.reverse());
    }
  }
  return cleaned;
}

/**
 * What a paragraph leaves open begins anew in each later one, so a short page can hold millions of elements. One of
 * more than it has characters is nobody's page, and nothing of it is kept.
 */
function readNodes(html: string): Node[] {
  let made = 0;
  const treeAdapter: typeof defaultTreeAdapter = {
    ...defaultTreeAdapter,
    createElement(...element) {
      made += 1;
      if (made > SITE_HTML_MAX_LENGTH) throw new TooManyElements();
      return defaultTreeAdapter.createElement(...element);
    },
  };
  try {
    return parseFragment(html, { scriptingEnabled: false, treeAdapter }).childNodes;
  } catch (error) {
    if (error instanceof TooManyElements) return [];
    throw error;
  }
}

class TooManyElements extends Error {}

/** What stands around a whole document is no part of it. */
function insideHtmlElement(html: string): string {
  const start = html.search(/<html[\s/>]/i);
  const [inside = ''] = html.slice(Math.max(start, 0)).split(/<\/html[\s/>]/i);
  return start < 0 ? html : inside;
}

function openingTag({ tagName, attrs }: Element): string {
  const kept = new Map<string, string>();
  for (const { name, value } of attrs) {
    const cleaned = cleanAttribute(tagName, name, value);
    if (cleaned !== null) kept.set(name, cleaned);
  }
  if (tagName === 'a' && kept.get('href')?.startsWith('http')) {
    kept.set('target', '_blank').set('rel', 'noopener noreferrer nofollow');
  }
  const attributes = Array.from(kept, ([name, value]) => ` ${name}="${escapeHtml(value)}"`).join('');
  return `<${tagName}${attributes}${VOID_ELEMENTS.has(tagName) ? ' /' : ''}>`;
}

function cleanAttribute(tagName: string, name: string, value: string): string | null {
  const { allowedAttributes } = SITE_HTML_OPTIONS;
  if (!['*', tagName].some((element) => allowedAttributes.get(element)?.includes(name))) return null;
  if (name === 'style') return cleanStyle(value) || null;
  if (name === 'href' || name === 'src') return isAllowedAddress(value) ? value.trim() : null;
  return value;
}

/** Read as browsers read it: without blanks and control characters, a backslash being a slash. */
function isAllowedAddress(address: string): boolean {
  const plain = address.replace(/[\s\p{Cc}]/gu, '').replaceAll('\\', '/');
  const scheme = /^([a-z][a-z\d+.-]*):/i.exec(plain)?.[1]?.toLowerCase();
  return scheme === undefined ? !plain.startsWith('//') : SITE_HTML_OPTIONS.allowedSchemes.has(scheme);
}

function cleanStyle(style: string): string {
  const declarations = style.split(';').map((declaration) => {
    const [name = '', ...value] = declaration.split(':');
    return { name: name.trim().toLowerCase(), value: value.join(':').trim() };
  });
  return declarations
    .filter(({ name, value }) => SITE_HTML_OPTIONS.allowedStyles.get(name)?.test(value))
    .map(({ name, value }) => `${name}:${value}`)
    .join(';');
}
