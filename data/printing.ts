/*
 * Passes one HTML document on to the platform's printing, after a check that rejects with a keyed
 * error where the platform cannot print.
 */
import { canPrint, printPage } from '@/platform/print';
import { keyedError } from './keyed-error';

export { canPrint };

export const NO_PRINTING = 'mobile.print.unavailable';

/** Prints one complete HTML document. */
export async function printHtml(html: string): Promise<void> {
  if (!canPrint()) {
    throw keyedError(
      NO_PRINTING,
      'This build has no printing yet. Show the code on screen and scan it, or print it from the web app.',
    );
  }
  await printPage(html);
}
