/*
 * Pins which uploads pass, which message the others get, and how file names are made fit for
 * storage. The files are a few bytes long, since a type is judged by the first bytes and the
 * declared type.
 */
import { expect, test } from 'vitest';
import {
  MAX_IMAGE_BYTES,
  safeFileName,
  validateDocumentUpload,
  validateImageUpload,
  validateMediaUpload,
} from './uploads';

/**
 * Each character becomes the one byte of its code. A Blob made from the string itself would hold
 * UTF-8, where \xff takes two bytes and no signature would match.
 */
const file = (start: string, type = '') =>
  new Blob([Uint8Array.from(start, (c) => c.charCodeAt(0))], { type });
const png = '\x89PNG\r\n';

// The line breaks after RIFF in the WebP case need the s flag of its pattern. WAVE matches no
// signature, so the declared type decides.
test.each([
  ['an image by its bytes', validateImageUpload, file(png), 'png'],
  ['a PNG that claims to be a film', validateDocumentUpload, file(png, 'video/mp4'), 'png'],
  ['WebP', validateImageUpload, file('RIFF\n\r\0\0WEBPVP8 '), 'webp'],
  ['HEIC', validateImageUpload, file('\0\0\0\x18ftypheic'), 'heic'],
  ['a PDF as a document', validateDocumentUpload, file('%PDF-1.7'), 'pdf'],
  ['a text with a charset', validateDocumentUpload, file('hello', 'text/plain; charset=utf-8'), 'txt'],
  ['a sound file', validateMediaUpload, file('RIFF\0\0\0\0WAVE', 'audio/wav'), 'wav'],
])('accepted: %s', async (_case, validate, upload, extension) => {
  expect(await validate(upload)).toMatchObject({ ok: true, value: { extension } });
});

test.each([
  ['nothing', validateImageUpload, null, { key: 'errors.upload.chooseAFile' }],
  ['an empty file', validateMediaUpload, file(''), { key: 'errors.upload.chooseAFile' }],
  [
    'a text that claims to be an image',
    validateImageUpload,
    file('hello', 'image/png'),
    { key: 'errors.upload.unsupportedType', values: { type: 'image/png' } },
  ],
  [
    'a text that says nothing',
    validateDocumentUpload,
    file('hello'),
    { key: 'errors.upload.unsupportedType', values: { type: 'unknown' } },
  ],
  [
    'an image that claims to be a film',
    validateMediaUpload,
    file('\xff\xd8\xff', 'video/mp4'),
    { key: 'errors.upload.unsupportedType', values: { type: 'video/mp4' } },
  ],
  [
    'one byte too many',
    validateImageUpload,
    new Blob([new Uint8Array(MAX_IMAGE_BYTES + 1)]),
    { key: 'errors.upload.tooLarge', values: { limit: '10MB' } },
  ],
])('refused: %s', async (_case, validate, upload, error) => {
  expect(await validate(upload)).toEqual({ ok: false, error });
});

// Tab and newline vanish, while the no-break space joins its neighbours as one space. In the last
// case the emoji takes units 120 and 121, so it is left out whole.
test.each([
  [' a\tb\n/c\\d \u00a0 e.pdf ', 'ab_c_d e.pdf'],
  ['\x00\x7f', 'file'],
  ['.', 'file'],
  ['..', 'file'],
  ['...', '...'],
  [`${'a'.repeat(119)}🔧.png`, 'a'.repeat(119)],
])('the file name %j is stored as %j', (name, safe) => {
  expect(safeFileName(name)).toBe(safe);
});
