/** Names a text as a heading. In a browser its level shows how the page is built: the header's title is the first. */
export const headingLevel = (level: 1 | 2 | 3) => ({ role: 'heading', 'aria-level': level }) as const;
