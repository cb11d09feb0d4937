import type { ReactNode } from 'react';

/** A browser covers no edge, so there is nothing to measure. */
export const OwnEdges = ({ children }: { children: ReactNode }) => children;
