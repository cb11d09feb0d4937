/** No position is recorded yet, so nothing can be in its way. */
export const useBackgroundLocation = () => ({ blocked: false });

export const LocationBlockedBanner = (_props: { visible: boolean }) => null;

/** Whether the phone tells the service where the member is. */
export const isTracking = async (): Promise<boolean> => false;

/** Ends the recording of positions at once. */
export const stopTracking = async (): Promise<void> => {};

/** How many positions wait for a signal. */
export const bufferedCount = async (): Promise<number> => 0;
