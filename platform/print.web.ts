export const canPrint = (): boolean => true;

/** Prints the document from a frame that nobody sees, so that the app itself stays as it is. */
export async function printPage(html: string): Promise<void> {
  const frame = document.createElement('iframe');
  frame.ariaHidden = 'true';
  frame.tabIndex = -1;
  Object.assign(frame.style, { position: 'fixed', width: '0', height: '0', border: '0' });
  const loaded = new Promise((resolve) => {
    frame.onload = resolve;
  });
  frame.srcdoc = html;
  document.body.append(frame);
  await loaded;
  // Some browsers go on while their dialog still reads the frame.
  frame.contentWindow?.addEventListener('afterprint', () => setTimeout(() => frame.remove(), 1000));
  frame.contentWindow?.print();
}
