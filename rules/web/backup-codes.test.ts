/*
 * Checks how typed backup codes are tidied and recognised, and which warning goes with the number
 * left.
 */
import { expect, test } from 'vitest';
import { backupCodesWarning, formatBackupCode, isBackupCodeShape } from './backup-codes';

// The letter O is not in the alphabet, so the second code shrinks to nine characters.
test.each([
  [' abcde-fgh23 ', 'ABCDE-FGH23', true],
  ['abcde-fgh2O', 'ABCDEFGH2', false],
  ['ABCDEFGH234', 'ABCDEFGH234', false],
])('%s reads as %s', (typed, shown, whole) => {
  expect(formatBackupCode(typed)).toBe(shown);
  expect(isBackupCodeShape(typed)).toBe(whole);
});

test.each([
  [0, 'errors.backupCodes.none'],
  [1, 'errors.backupCodes.fewLeftOne'],
  [3, 'errors.backupCodes.fewLeftMany'],
  [4, undefined],
])('%i codes left: %s', (count, key) => {
  expect(backupCodesWarning(count)?.key).toBe(key);
});
