/** In a browser codes are typed. */
export const hasCodeCamera = false;

export const allowCodeCamera = async (): Promise<'open' | 'denied' | 'unavailable'> => 'open';

export const CodeCamera = (_props: { onRead: (text: string) => void }) => null;
