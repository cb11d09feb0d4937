import { createContext, type ReactNode, useContext, useEffect, useState, useSyncExternalStore } from 'react';
import { createSessionKeeper, type SessionState } from './session-keeper';

export type { SessionProblem } from './find-member';

export interface SessionContext extends SessionState {
  /** Reads the session anew and looks the member up again. */
  refresh(): Promise<void>;
  /** Signs out and removes the member's data from the phone. */
  signOut(): Promise<void>;
}

const Context = createContext<SessionContext | null>(null);

let begun: ReturnType<typeof createSessionKeeper> | undefined;

/** Looks who is signed in before there is anything to draw. */
export function beginSession(): void {
  begun = createSessionKeeper();
  begun.start();
}

export function SessionProvider({ children }: { children: ReactNode }) {
  const [keeper] = useState(() => begun ?? createSessionKeeper());
  const state = useSyncExternalStore(keeper.subscribe, keeper.state);
  useEffect(() => keeper.start(), [keeper]);

  const { refresh, signOut } = keeper;
  return <Context value={{ ...state, refresh, signOut }}>{children}</Context>;
}

/** Who is signed in, and as whom. */
export function useSession(): SessionContext {
  const session = useContext(Context);
  if (!session) throw new Error('useSession must be used inside <SessionProvider>');
  return session;
}
