import { expect, test } from 'vitest';
import {
  customerNameFromEmail,
  jobDescriptionFromEmail,
  jobTitleFromEmail,
  matchCustomerByEmail,
  normaliseSubject,
  trimQuotedReply,
} from './mail-to-job';

test.each([
  ['Re: Fwd: RE[3]: Boiler leaking', 'Boiler leaking'],
  ['AW:  SV:Boiler leaking', 'Boiler leaking'],
  ['Reply needed', 'Reply needed'],
  ['Re:', ''],
  [null, ''],
])('the subject %j is %j', (subject, plain) => {
  expect(normaliseSubject(subject)).toBe(plain);
});

test('titles and descriptions keep within their limits', () => {
  expect(jobTitleFromEmail('Re:')).toBe('Email request');
  expect(jobTitleFromEmail('a'.repeat(200))).toHaveLength(200);
  expect(jobTitleFromEmail('a'.repeat(250))).toBe(`${'a'.repeat(199)}…`);
  expect(jobTitleFromEmail(`${'a'.repeat(198)}🔧🔧`)).toBe(`${'a'.repeat(198)}…`);
  expect(jobDescriptionFromEmail(` ${'a'.repeat(5000)} `)).toBe('a'.repeat(5000));
  const cut = jobDescriptionFromEmail('a'.repeat(5001));
  expect(cut).toHaveLength(5000);
  expect(cut).toMatch(/a\n\n\[Trimmed — the full email is on this customer's Email tab\]$/);
});

test.each([
  ['Thanks\r\n\r\nOn Monday Ana wrote:\r\n> Hello', 'Thanks', true],
  ['Thanks\n-- \nAna', 'Thanks', true],
  ['Thanks\n> one line\nstays', 'Thanks\n> one line\nstays', false],
  ['Thanks\n> one\n> two', 'Thanks', true],
  ['From: Ana\r\nPlease call', 'From: Ana\r\nPlease call', false],
  ['Yes\nSent from my phone', 'Yes', true],
])('the reply %j', (text, body, trimmed) => {
  expect(trimQuotedReply(text)).toEqual({ body, trimmed });
});

test.each([
  ['"Smith, John"', 'x@y.com', 'Smith, John'],
  ['john@y.com', 'j.smith1984@y.com', 'J Smith1984'],
  [null, 'Someone <Mary-Jane.O_Neil+Jobs@y.com>', 'Mary Jane O Neil Jobs'],
  ['---', '12.34@y.com', ''],
  ['Жанна', 'x@y.com', 'Жанна'],
])('%j at %s is called %j', (displayName, address, name) => {
  expect(customerNameFromEmail(displayName, address)).toBe(name);
});

test('an address belongs to a customer only when it is theirs alone', () => {
  const ana = { email: 'Ana <ANA@y.com>', customerId: 'c1' };
  expect(matchCustomerByEmail(' ana@Y.com', [ana, { email: null, customerId: 'c2' }])).toBe('c1');
  expect(matchCustomerByEmail('ana@y.com', [ana, ana])).toBeNull();
  expect(matchCustomerByEmail('', [{ email: '', customerId: 'c2' }])).toBeNull();
  expect(matchCustomerByEmail('<'.repeat(1_000_000), [ana])).toBeNull();
});
