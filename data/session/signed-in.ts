/** Whose phone it is now: what they type, photograph and send is theirs alone. */
export interface SignedIn {
  userId: string;
  businessId: string;
}

let member: SignedIn | null = null;
let stay = new AbortController();

export const signedIn = (): SignedIn | null => member;

/** Ends when the member of now leaves, and with it all that is on its way for them. */
export const stayOfMember = (): AbortSignal => stay.signal;

export function endStay(): void {
  stay.abort();
  stay = new AbortController();
}

/** Tells whether that is somebody else than before. */
export function setSignedIn(next: SignedIn | null): boolean {
  const before = member;
  member = next;
  const isAnother = before?.userId !== next?.userId || before?.businessId !== next?.businessId;
  if (before && isAnother) endStay();
  return isAnother;
}
