import { readJson, writeJson } from '../file-store';

const DOCUMENT = 'business-look';

/** How the business wants its app to look and speak. */
export interface BusinessLook {
  brand: { accentHex?: string | null; backgroundHex?: string | null };
  language: string | undefined;
}

export const rememberLook = (look: BusinessLook): Promise<void> => writeJson(DOCUMENT, look);

/** The look as last read: the app begins with it, with or without a signal and before anybody signs in. */
export const recallLook = (): Promise<BusinessLook | null> => readJson<BusinessLook>(DOCUMENT);
