import { z } from 'zod';

export const MOBILE_TABS_MAX = 5;

/** The member's own choice of bottom tabs, as routes. */
export const mobileTabsSchema = z.object({ tabs: z.array(z.string().min(1)).max(MOBILE_TABS_MAX) });
