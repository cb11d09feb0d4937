export const GENERATED_BARCODE_PREFIX = 'DORV-';

/** Without the letters and digits that are misread for one another. 32 characters, so bytes share out evenly. */
const ALPHABET = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789';
const LENGTH = 8;

type FillWithRandom = (bytes: Uint8Array<ArrayBuffer>) => unknown;

const fillWithRandom: FillWithRandom = (bytes) =>
  globalThis.crypto?.getRandomValues
    ? globalThis.crypto.getRandomValues(bytes)
    : bytes.forEach((_byte, index) => {
        bytes[index] = Math.floor(Math.random() * 256);
      });

/** A new code for an item that came without one. */
export function generateItemBarcode(fill: FillWithRandom = fillWithRandom): string {
  const bytes = new Uint8Array(LENGTH);
  fill(bytes);
  return GENERATED_BARCODE_PREFIX + Array.from(bytes, (byte) => ALPHABET[byte % ALPHABET.length]).join('');
}

/** A scanned or typed code as it is stored; null for none. */
export function normaliseBarcode(code: string | null | undefined): string | null {
  return code?.trim().toUpperCase() || null;
}

export function isGeneratedBarcode(code: string | null | undefined): boolean {
  return normaliseBarcode(code)?.startsWith(GENERATED_BARCODE_PREFIX) ?? false;
}
