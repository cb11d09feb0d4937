import type { StickyNotice } from './sticky-notice';

/** A browser has no shade in which a notice could stay. */
export async function showStickyNotice(_notice: StickyNotice): Promise<void> {}
export async function clearStickyNotice(_id: string): Promise<void> {}
