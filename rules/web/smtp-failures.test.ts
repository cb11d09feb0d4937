/*
 * Checks which explanation a mail failure gets from its text, the port and the TLS setting.
 */
import { expect, test } from 'vitest';
import { describeSmtpFailure } from './smtp-failures';

const version = 'SSL routines: wrong version number';
const silence = 'connect ETIMEDOUT';

// The first row carries signs of both a timeout and a certificate problem, and the certificate
// wins. The failure may also be a bare number or undefined, since anything but an Error is turned
// into text.
test.each([
  ['ETIMEDOUT after unable to verify the first certificate', 465, false, 'certUnverified'],
  [version, 587, true, 'tlsMustBeOff'],
  [version, 587, false, 'plainTextButEncrypted'],
  [version, 465, true, 'plainTextButEncrypted'],
  [version, 2525, true, 'plainTextButEncrypted'],
  [silence, 465, false, 'tlsMustBeOn'],
  [silence, 587, true, 'tlsMustBeOffPlain'],
  [silence, 465, true, 'noAnswer'],
  [silence, 25, false, 'noAnswer'],
  [silence, 2525, true, 'noAnswer'],
  [535, 587, false, 'badCredentials'],
  [new Error('getaddrinfo EAI_AGAIN mail'), 587, false, 'hostNotFound'],
  [undefined, 587, false, 'cannotConnect'],
])('%s on port %i with TLS %s means %s', (failure, port, useTls, key) => {
  expect(describeSmtpFailure(failure, port, useTls).key).toBe(`errors.smtp.${key}`);
});
