const none = { top: 0, right: 0, bottom: 0, left: 0 };

/** A browser lays the page out clear of the screen's edges. */
export const useEdgeInsets = () => none;
