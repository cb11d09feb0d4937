/** Not available in a browser. */
export const biometricsReady = async (): Promise<boolean> => false;
export const confirmOwner = async (_prompt: string): Promise<boolean> => false;
