import { type ReactNode, startTransition, useEffect, useState } from 'react';

/**
 * The lower part of a long page. It is drawn once the upper part stands, in steps between which the page answers:
 * whoever taps a row sees at once where it leads.
 */
export function OnceDrawn({ children }: { children: ReactNode }) {
  const [isDue, setDue] = useState(false);
  useEffect(() => startTransition(() => setDue(true)), []);
  return isDue && children;
}
