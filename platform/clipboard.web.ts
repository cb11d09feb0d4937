/** Pages served over plain HTTP have no clipboard: there this fails. */
export const copyText = (text: string): Promise<void> => navigator.clipboard.writeText(text);
