/** A browser fetches the newest app with every visit. */
export const updatesEnabled = false;
export const useWaitingUpdate = (): boolean => false;
export const fetchUpdate = async (): Promise<boolean> => false;
export const restartApp = async (): Promise<void> => window.location.reload();
