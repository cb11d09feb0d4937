import { createContext } from 'react';

interface Latest {
  /** Whether the page's data was fetched after the page was opened. */
  isLatest: boolean;
  /** Why it wasn't, when nobody has told yet. */
  problem: Error | null;
  /** What a form on the page lies over. */
  records: readonly unknown[];
  /** Gives the records as they are now, or fails. */
  readAgain: () => Promise<readonly unknown[]>;
  /** Something on the page shows this reason, so that the page doesn't repeat it. Gives what ends that. */
  noteTold: (reason: string) => () => void;
}

export const NOTHING_READ: Latest = {
  isLatest: true,
  problem: null,
  records: [],
  readAgain: async () => [],
  noteTold: () => () => undefined,
};

/** What a form has to know of the reads that its page is made of. */
export const LatestRead = createContext(NOTHING_READ);
