/*
 * Judges an uploaded file by size and type, and makes file names fit for a storage path.
 * validateUpload takes the rules of one kind of upload and returns the check for it; the three
 * exported checks differ only in their type table, size limit and whether a declared type may
 * count. A check looks at presence, then size, then the first bytes, and ends in either the
 * content type and extension from the table or a keyed message.
 */
import { type KeyedMessage, message } from '@/i18n';
import { firstUnits } from '../text';

const MEGABYTE = 1024 * 1024;

export const MAX_IMAGE_BYTES = 10 * MEGABYTE;
export const MAX_DOCUMENT_BYTES = 25 * MEGABYTE;
export const MAX_MEDIA_BYTES = 200 * MEGABYTE;

/** The media types that each kind of upload accepts, with the extension that a stored file gets. */
const IMAGE_TYPES: readonly (readonly [string, string])[] = [
  ['image/png', 'png'],
  ['image/jpeg', 'jpg'],
  ['image/webp', 'webp'],
  ['image/gif', 'gif'],
  ['image/heic', 'heic'],
];
const DOCUMENT_TYPES: typeof IMAGE_TYPES = [
  ...IMAGE_TYPES,
  ['application/pdf', 'pdf'],
  ['text/plain', 'txt'],
  ['text/csv', 'csv'],
  ['application/rtf', 'rtf'],
  ['text/rtf', 'rtf'],
  ['application/msword', 'doc'],
  ['application/vnd.openxmlformats-officedocument.wordprocessingml.document', 'docx'],
  ['application/vnd.ms-excel', 'xls'],
  ['application/vnd.openxmlformats-officedocument.spreadsheetml.sheet', 'xlsx'],
  ['application/vnd.oasis.opendocument.text', 'odt'],
  ['application/vnd.oasis.opendocument.spreadsheet', 'ods'],
];
/**
 * None of these types has a signature above, so a media file passes on its declared type, and a
 * file with a known signature is refused as media.
 */
const MEDIA_TYPES: typeof IMAGE_TYPES = [
  ['audio/wav', 'wav'],
  ['audio/x-wav', 'wav'],
  ['audio/mp4', 'm4a'],
  ['audio/mpeg', 'mp3'],
  ['audio/aac', 'aac'],
  ['video/mp4', 'mp4'],
  ['video/quicktime', 'mov'],
  ['video/3gpp', '3gp'],
];

/** What a file's first bytes, read as Latin-1, say that it is. */
const FILE_SIGNATURES: readonly (readonly [RegExp, string])[] = [
  [/^\x89PNG/, 'image/png'],
  [/^\xff\xd8\xff/, 'image/jpeg'],
  [/^GIF8/, 'image/gif'],
  [/^%PDF/, 'application/pdf'],
  [/^RIFF.{4}WEBP/s, 'image/webp'],
  [/^.{4}ftyp(?:hei|mif1)/s, 'image/heic'],
];
/**
 * No signature looks past byte 12; a longer one would need this raised.
 */
const SIGNATURE_BYTES = 16;

/** What is read of a file to judge it: on a phone it is no `Blob`. */
interface Upload extends Pick<Blob, 'size' | 'type'> {
  slice(start: number, end: number): Pick<Blob, 'arrayBuffer'>;
}

const isUpload = (value: unknown): value is Upload =>
  typeof value === 'object' && value !== null && 'size' in value && 'slice' in value;

async function sniffType(file: Upload): Promise<string | undefined> {
  const bytes = new Uint8Array(await file.slice(0, SIGNATURE_BYTES).arrayBuffer());
  // One character per byte, so that \xff in a pattern means the byte 255.
  const text = String.fromCharCode(...bytes);
  return FILE_SIGNATURES.find(([signature]) => signature.test(text))?.[1];
}

export type UploadCheck =
  { ok: true; value: { contentType: string; extension: string } } | { ok: false; error: KeyedMessage };

interface UploadKind {
  types: typeof IMAGE_TYPES;
  maxBytes: number;
  /** Whether a file without a known signature may pass on the type that it declares. */
  trustsDeclaredType: boolean;
}

const validateUpload =
  ({ types, maxBytes, trustsDeclaredType }: UploadKind) =>
  async (upload: unknown): Promise<UploadCheck> => {
    if (!isUpload(upload) || upload.size === 0) {
      return { ok: false, error: message('errors.upload.chooseAFile') };
    }
    // Tested before any byte is read; a file of exactly the limit passes.
    if (upload.size > maxBytes) {
      const limit = `${Math.round(maxBytes / MEGABYTE)}MB`;
      return { ok: false, error: message('errors.upload.tooLarge', { limit }) };
    }
    // The tables hold bare types, so "text/plain; charset=utf-8" is cut to "text/plain".
    const declaredType = trustsDeclaredType ? upload.type.split(';')[0]?.trim() : undefined;
    // A known signature outranks the declared type: PNG bytes sent as video/mp4 count as
    // image/png. If neither gives a type, no row matches.
    const found = (await sniffType(upload)) ?? declaredType;
    const accepted = types.find(([type]) => type === found);
    if (!accepted) {
      const type = upload.type || 'unknown';
      return { ok: false, error: message('errors.upload.unsupportedType', { type }) };
    }
    const [contentType, extension] = accepted;
    return { ok: true, value: { contentType, extension } };
  };

/**
 * Each image type has a signature, so the bytes alone can decide. A type added to IMAGE_TYPES
 * needs a signature too, or this check refuses it.
 */
export const validateImageUpload = validateUpload({
  types: IMAGE_TYPES,
  maxBytes: MAX_IMAGE_BYTES,
  trustsDeclaredType: false,
});
export const validateDocumentUpload = validateUpload({
  types: DOCUMENT_TYPES,
  maxBytes: MAX_DOCUMENT_BYTES,
  trustsDeclaredType: true,
});
export const validateMediaUpload = validateUpload({
  types: MEDIA_TYPES,
  maxBytes: MAX_MEDIA_BYTES,
  trustsDeclaredType: true,
});

const MAX_FILE_NAME = 120;

/** A user's file name as the last part of a storage path. */
export function safeFileName(name: string): string {
  // Control characters go before white space is joined, so "a", tab, "b" gives "ab" and not "a b".
  const plain = Array.from(name)
    .filter((character) => character >= ' ' && character !== '\x7f')
    .join('');
  const safe = firstUnits(plain.replace(/[/\\]/g, '_').replace(/\s+/g, ' ').trim(), MAX_FILE_NAME);
  // "." and ".." name a folder.
  return /^\.{0,2}$/.test(safe) ? 'file' : safe;
}
