/** Browsers on a desk have nothing to shake. */
export function feelSuccess(): void {}
export function feelFailure(): void {}
