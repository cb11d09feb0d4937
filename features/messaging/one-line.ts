/** Enough to fill a line on any screen. */
const LINE = 200;

/** The beginning of a long text, for a list. */
export const oneLine = (text: string): string => text.trimStart().slice(0, LINE).replace(/\s+/g, ' ');
