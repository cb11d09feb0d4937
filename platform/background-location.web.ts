/** A browser tells where it is only while its page is open. */
export const tracksInBackground = false;

export function onPositions(): void {}

export const updatesRun = async (): Promise<boolean> => false;
export const startUpdates = async (): Promise<void> => {
  throw new Error('A browser has no location in the background');
};
export const stopUpdates = async (): Promise<void> => {};
