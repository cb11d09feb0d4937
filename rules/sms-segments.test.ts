/*
 * Pins the encoding, units and segments that a text costs.
 */
import { expect, test } from 'vitest';
import { smsCost } from './sms-segments';

// With 307 units, two joined segments of 153 are one short, so a third starts and has 152 left.
test.each([
  ['', 'gsm7', 0, 1, 160],
  ['a'.repeat(160), 'gsm7', 160, 1, 0],
  ['a'.repeat(161), 'gsm7', 161, 2, 145],
  [`${'a'.repeat(152)}€`, 'gsm7', 154, 1, 6],
  ['a'.repeat(307), 'gsm7', 307, 3, 152],
  ['\n\rΔΩÇ', 'gsm7', 5, 1, 155],
  ['\t', 'ucs2', 1, 1, 69],
  [`${'a'.repeat(69)}ç`, 'ucs2', 70, 1, 0],
  [`${'a'.repeat(70)}ç`, 'ucs2', 71, 2, 63],
  ['🔧', 'ucs2', 2, 1, 68],
])('the text %j', (text, encoding, units, segments, unitsUntilNextSegment) => {
  expect(smsCost(text)).toEqual({ encoding, units, segments, unitsUntilNextSegment });
});
