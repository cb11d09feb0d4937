import { expect, test } from 'vitest';
import { readColour } from './appearance-screen';
import { readMinutes } from './business-alerts';
import { acceptedAfter } from './payments-settings-screen';

test('typed figures are read as meant, or not at all', () => {
  expect([' 15 ', ' ', '1.5', 'soon'].map(readMinutes)).toEqual([15, null, undefined, undefined]);
  expect([' #1D4ED8', '', '1d4ed8', '#12'].map(readColour)).toEqual(['#1D4ED8', null, undefined, undefined]);
});

test('payment methods keep their stored order, and one that the app does not know stays', () => {
  const none = { cash: false, card: false, bank_transfer: false, direct_debit: false, cheque: false };
  const ticks = { ...none, online: false, other: false };
  const stored = ['card', 'barter', 'cash'];
  expect(acceptedAfter(stored, { ...ticks, cash: true, cheque: true })).toEqual(['barter', 'cash', 'cheque']);
});
