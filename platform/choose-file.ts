/** A browser's own chooser for one file; null when it is closed without one. */
export function chooseFile(
  look: Partial<Pick<HTMLInputElement, 'accept' | 'capture'>>,
): Promise<File | null> {
  const input = Object.assign(document.createElement('input'), { type: 'file' }, look);
  return new Promise((resolve) => {
    input.oncancel = () => resolve(null);
    input.onchange = () => resolve(input.files?.[0] ?? null);
    input.click();
  });
}
