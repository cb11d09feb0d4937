/** A page that is still open asks for code that a newer deployment has replaced: loading it again helps. */
const STALE_MESSAGES = [
  /Loading (?:CSS )?chunk [\w-]+ failed/i,
  /Failed to find Server Action/i,
  /Server Action "[^"]*" was not found on the server/i,
];

const CLAIM_KEY = 'dorv:stale-deployment-reload-at';
/** A reload that didn't help must not become a loop. */
const CLAIM_MS = 5 * 60_000;

type ClaimStorage = Pick<Storage, 'getItem' | 'setItem'>;

function messageOf(error: unknown): string {
  if (typeof error === 'string') return error;
  const message = typeof error === 'object' && error && 'message' in error ? error.message : '';
  return typeof message === 'string' ? message : '';
}

export function isStaleDeploymentError(error: unknown): boolean {
  if (error instanceof Error && error.name === 'ChunkLoadError') return true;
  const message = messageOf(error);
  return STALE_MESSAGES.some((pattern) => pattern.test(message));
}

/** Whether this tab may reload now; if so, it has used up its turn. */
export function claimStaleDeploymentReload(
  storage: ClaimStorage | null | undefined,
  now: number = Date.now(),
): boolean {
  try {
    const claimedAt = Number(storage?.getItem(CLAIM_KEY));
    const isClaimed = Number.isFinite(claimedAt) && claimedAt > 0 && now - claimedAt < CLAIM_MS;
    if (!storage || isClaimed) return false;
    storage.setItem(CLAIM_KEY, String(now));
    return true;
  } catch {
    return false;
  }
}

export function reloadForNewDeployment(error: unknown): boolean {
  if (typeof window === 'undefined' || !isStaleDeploymentError(error)) return false;
  if (!claimStaleDeploymentReload(tabStorage())) return false;
  window.location.reload();
  return true;
}

/** A browser that keeps its storage shut throws when asked for it. */
function tabStorage(): Storage | null {
  try {
    return window.sessionStorage;
  } catch {
    return null;
  }
}
