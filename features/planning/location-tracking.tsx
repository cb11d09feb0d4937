/** No position is recorded yet, so nothing can be in its way. */
export const useBackgroundLocation = () => ({ blocked: false });

export const LocationBlockedBanner = (_props: { visible: boolean }) => null;

/** Whether the phone tells the service where the member is. */
export const isTracking = async (): Promise<boolean> => false;
