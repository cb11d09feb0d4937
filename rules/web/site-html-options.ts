/**
 * Lists what sanitizeSiteHtml may write; whatever is not listed here is left out. A style
 * declaration is kept when its property is in allowedStyles and its trimmed value fits the pattern
 * there. The patterns are anchored at both ends, so an allowed beginning can't carry something
 * else behind it.
 */
const COLOUR = /^(?:#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})|rgba?\([\d\s.,%]+\)|[a-z]+)$/i;
/**
 * The unit may be missing, so a plain 0 passes.
 */
const LENGTH = /^(?:-?\d+(?:\.\d+)?(?:px|em|rem|%|vh|vw|ch)?|auto)$/i;
/**
 * Without brackets or digits no function such as url(...) can stand here.
 */
const KEYWORD = /^[a-z-]+$/i;
/**
 * One to four values, each followed by blanks or the end: "0 auto 1.5em" fits, while a fifth value
 * makes the whole declaration fail.
 */
const BOX = /^(?:(?:-?\d+(?:\.\d+)?(?:px|em|rem|%)?|auto)(?:\s+|$)){1,4}$/i;
/**
 * Limits the characters and not their order, so that "1px solid rgb(0, 0, 0)" fits.
 */
const BORDER = /^[\w\s#(),.%-]+$/;

/**
 * Names that share a form share one RegExp object. That works as long as no pattern has the g
 * flag, with which test() would remember its position between calls.
 */
const forEach = (form: RegExp, names: string) => names.split(' ').map((name) => [name, form] as const);

/** What a business may write on its site and in its campaigns. */
export const SITE_HTML_OPTIONS = {
  allowedElements: new Set(
    (
      'p br hr h1 h2 h3 h4 h5 h6 strong b em i u s small sub sup blockquote pre code ul ol li dl dt dd a img ' +
      'figure figcaption table thead tbody tfoot tr th td caption div span section article header footer main ' +
      'aside nav'
    ).split(' '),
  ),
  /** By element; "*" stands for all. */
  allowedAttributes: new Map([
    ['*', ['class', 'id', 'style', 'title', 'aria-label', 'role']],
    ['a', ['href', 'name', 'target', 'rel']],
    ['img', ['src', 'alt', 'width', 'height', 'loading']],
    ['td', ['colspan', 'rowspan']],
    ['th', ['colspan', 'rowspan', 'scope']],
  ]),
  /** An address without a scheme lies on the site itself. */
  allowedSchemes: new Set(['http', 'https', 'mailto', 'tel']),
  /** The form that a declaration's value must have. */
  allowedStyles: new Map([
    ...forEach(COLOUR, 'color background-color border-color'),
    ...forEach(
      LENGTH,
      'font-size letter-spacing margin-top margin-bottom margin-left margin-right padding-top padding-bottom ' +
        'padding-left padding-right border-width width max-width height max-height',
    ),
    ...forEach(
      KEYWORD,
      'text-align text-decoration text-transform font-style border-style flex-direction justify-content ' +
        'align-items flex-wrap float object-fit',
    ),
    ...forEach(BOX, 'margin padding border-radius gap'),
    ...forEach(/^(?:\d{3}|bold|bolder|lighter|normal)$/i, 'font-weight'),
    ...forEach(/^[\w\s,'"-]+$/, 'font-family'),
    ...forEach(/^\d+(?:\.\d+)?(?:px|em|rem|%)?$/i, 'line-height'),
    ...forEach(BORDER, 'border border-top border-bottom border-left border-right'),
    ...forEach(/^(?:block|inline|inline-block|flex|inline-flex|grid|none)$/i, 'display'),
    ...forEach(/^(?:0|1|0?\.\d+)$/, 'opacity'),
  ]),
};
