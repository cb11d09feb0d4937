import type { ReactNode } from 'react';

/** A browser tells of them as of any other error. */
export const DrawingErrors = ({ children }: { children: ReactNode }) => children;
