/** No position is recorded yet, so nothing can be in its way. */
export const useBackgroundLocation = () => ({ blocked: false });

export const LocationBlockedBanner = (_props: { visible: boolean }) => null;
