/** Browsers on a desk have nothing to shake. */
export function buzz(_kind: 'success' | 'warning' | 'error' | 'tap'): void {}
