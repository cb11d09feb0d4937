/*
 * Covers the making, trimming and recognising of item codes.
 */
import { expect, test } from 'vitest';
import { generateItemBarcode, isGeneratedBarcode, normaliseBarcode } from './barcodes';

test('a generated code spells its random bytes', () => {
  // Bytes wrap round the 32 characters: 31 gives "9", 32 gives "A" again and 255 % 32 = 31 gives
  // "9".
  expect(generateItemBarcode((bytes) => bytes.set([0, 31, 32, 255, 0, 0, 0, 0]))).toBe('DORV-A9A9AAAA');
  expect(generateItemBarcode()).toMatch(/^DORV-[A-HJ-NP-Z2-9]{8}$/);
  expect(generateItemBarcode()).not.toBe(generateItemBarcode());
});

test('codes are stored trimmed and in capitals', () => {
  expect([' dorv-ab ', '  ', null].map(normaliseBarcode)).toEqual(['DORV-AB', null, null]);
  expect([' dorv-ab ', '5901234', undefined].map(isGeneratedBarcode)).toEqual([true, false, false]);
});
