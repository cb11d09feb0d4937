/*
 * Compares the cleaned HTML character by character, then tries the limits on length and on the
 * number of elements. The later tables cover the notes for the writer, made from the same input
 * and its cleaned form, and the way a campaign's plain text becomes paragraphs.
 */
import { expect, test } from 'vitest';
import { campaignBodyToHtml } from './campaign-body';
import { sanitizeSiteHtml } from './site-html';
import { describeStrippedHtml } from './site-html-notes';

/**
 * The order in which openingTag adds the two. A link that brings its own rel keeps that one's
 * place and gets the new value there, so in its row rel comes before target.
 */
const LINK = 'target="_blank" rel="noopener noreferrer nofollow"';

// The parser decodes entities before an address is checked, so "java&Tab;script&colon;" is already
// a javascript: address by then. A refused address costs the link its href, not its text.
// "/\a.example" is refused because browsers read it as "//a.example", which is another host.
// Inside svg, a style element holds markup and not raw text, so the img in it comes out as an
// element, without its handler.
test.each([
  ['<p class="a" onclick="x()">Hi <b>you</b></p>', '<p class="a">Hi <b>you</b></p>'],
  ['a<script>alert(1)</script><style>b{}</style>c', 'ac'],
  ['<marquee>Fast <i>work</i></marquee>', 'Fast <i>work</i>'],
  ['<noscript><p>a</p></noscript>', '<p>a</p>'],
  ['<p>open <em>ends', '<p>open <em>ends</em></p>'],
  ['</div></div>5 &lt; 6 &amp; 7 "&eacute;"', '5 &lt; 6 &amp; 7 "é"'],
  [
    '<a href="https://a.example/?b=1&c=2" rel="x">a</a>',
    `<a href="https://a.example/?b=1&amp;c=2" rel="noopener noreferrer nofollow" target="_blank">a</a>`,
  ],
  ['<a href=" HTTPS://a.example">a</a>', '<a href="HTTPS://a.example">a</a>'],
  ['<a href="/prices" name="p">a</a>', '<a href="/prices" name="p">a</a>'],
  ['<a href="https://a.example">a</a>', `<a href="https://a.example" ${LINK}>a</a>`],
  ['<a href="java&Tab;script&colon;alert(1)">a</a>', '<a>a</a>'],
  ['<a href="&#1;JavaScript:alert(1)">a</a>', '<a>a</a>'],
  ['<a href="/\\a.example">a</a>', '<a>a</a>'],
  ['<img src="data:image/png;base64,AA" alt=\'"1" <2>\'>', '<img alt="&quot;1&quot; &lt;2&gt;" />'],
  [
    '<p style="COLOR: red; position: absolute; width:50%; color:url(x)">a</p>',
    '<p style="color:red;width:50%">a</p>',
  ],
  [
    '<p style="margin: 0 auto 1.5em; padding: 1px 2px 3px 4px 5px">a</p>',
    '<p style="margin:0 auto 1.5em">a</p>',
  ],
  ['<p style="position:fixed">a</p>', '<p>a</p>'],
  ['x<html lang="en"><title>T</title><body><p>a</p></body></html>y', '<p>a</p>'],
  ['<svg><style><img src=x onerror=alert(1)></style></svg>a', '<img src="x" />a'],
  ['<td colspan="2" scope="row">a</td>', '<td colspan="2">a</td>'],
  ['<!-- hidden -->a', 'a'],
])('%s is cleaned to %s', (html, cleaned) => {
  expect(sanitizeSiteHtml(html)).toBe(cleaned);
  // Cleaning twice must change nothing, or a text saved again and again would gather escapes such
  // as &amp;amp;.
  expect(sanitizeSiteHtml(cleaned)).toBe(cleaned);
});

test('only the beginning of a long page is kept, however deep it goes', () => {
  expect(sanitizeSiteHtml('a'.repeat(25_000))).toHaveLength(20_000);
  // The 20,000 characters hold 6,666 whole tags, each inside the one before, which is why the
  // writing must not use recursion.
  expect(sanitizeSiteHtml('<b>'.repeat(25_000))).toMatch(/^(<b>)+(<\/b>)+$/);
});

test('a short text becomes neither a huge page nor a long wait', () => {
  // The attributes differ because the parser reopens no more than three identical elements. As it
  // is, each new paragraph reopens all 1,500, so the limit of 20,000 elements is passed after
  // about 13 paragraphs and nothing is kept.
  const open = Array.from({ length: 1500 }, (_, index) => `<i a${index}>`).join('');
  expect(sanitizeSiteHtml(`<p>${open}${'<p>x'.repeat(2000)}`)).toBe('');
  // Three million characters go in; what comes back is cut at the limit and closed with the one
  // tag still open.
  expect(campaignBodyToHtml('<a '.repeat(1_000_000))).toHaveLength(20_000 + '</p>'.length);
});

// The note on trimming comes before the others. "<scripts>" matches no sign and gets the general
// note.
test.each([
  ['<SCRIPT>x</SCRIPT><marquee>a</marquee>', ['Removed <script> — scripts are never allowed here.']],
  ['<scripts>a</scripts>', ['Some markup was removed because it is not allowed here.']],
  [
    `<form><a href="javascript:x" onclick = "y">${'a'.repeat(20_000)}</a></form>`,
    [
      'Trimmed to 20,000 characters.',
      'Removed form fields — these cannot be included.',
      'Removed onclick and similar handlers.',
      'Removed javascript: links.',
    ],
  ],
  ['<p>a</p>', []],
])('the writer of %.40s is told %j', (html, notes) => {
  expect(describeStrippedHtml(html, sanitizeSiteHtml(html))).toEqual(notes);
});

// Empty lines part paragraphs and a single line break becomes <br />. A body with real markup
// keeps its line breaks as they are, and "<6>" doesn't count as markup.
test.each([
  ['Dear Ada,\r\n\r\n\r\n Tom & Co\nCork \n\n', '<p>Dear Ada,</p><p>Tom &amp; Co<br />Cork</p>'],
  ['3 < 4 and 5 <6>', '<p>3 &lt; 4 and 5 &lt;6&gt;</p>'],
  ['<b>Sale</b>\n\nToday', '<b>Sale</b>\n\nToday'],
])('the campaign %j is sent as %s', (body, html) => {
  expect(campaignBodyToHtml(body)).toBe(html);
});
