/*
 * Checks the sender name derived from a business name and the complaints about a typed one.
 */
import { expect, test } from 'vitest';
import { alphanumericSenderId, senderIdError } from './sms-sender';

// "Cafe Deja Vu" is cut to "Cafe Deja V", then loses the lone V.
test.each([
  ['Smith Plumbing Ltd', 'Smith Plumb'],
  ['Café Déjà Vu', 'Cafe Deja'],
  ["O'Brien Electrical", 'O Brien Ele'],
  ['Bob & Co', 'Bob'],
  ['A B C', 'A B'],
  ['Bjørn', 'Bj'],
  ['123 456', null],
  ['Ωμέγα', null],
])('%s sends as %s', (businessName, sender) => {
  expect(alphanumericSenderId(businessName)).toBe(sender);
});

// "Smith, Jones" has 12 characters, so its length is reported before its comma.
test.each([
  [' Smith 24 ', undefined],
  ['  ', 'enterAName'],
  ['Smith, Jones', 'tooLong'],
  ['Café', 'lettersOnly'],
  ['12 34', 'needsALetter'],
  ['Al  Smith', 'oneSpace'],
])('the typed sender name %j: %s', (text, problem) => {
  expect(senderIdError(text)?.key).toBe(problem && `errors.senderId.${problem}`);
});
