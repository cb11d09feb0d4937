import { requireOptionalNativeModule } from 'expo';

/** An app that was updated over the air may run in a build without the print service. */
export const canPrint = (): boolean => requireOptionalNativeModule('ExpoPrint') !== null;

/** Shows the system's print dialog for one complete HTML document. */
export async function printPage(html: string): Promise<void> {
  const { printAsync } = await import('expo-print');
  await printAsync({ html });
}
