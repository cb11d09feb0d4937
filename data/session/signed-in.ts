/** Whose phone it is now: what they type, photograph and send is theirs alone. */
export interface SignedIn {
  userId: string;
  businessId: string;
}

let member: SignedIn | null = null;
/** Also after their session has ended elsewhere, until somebody signs in or out. */
let writer: SignedIn | null = null;
let stay = new AbortController();

export const signedIn = (): SignedIn | null => member;

/** Whose it is what is written down now: a text may follow another that was on its way as the session ended. */
export const writingNow = (): SignedIn | null => writer;

/** Ends when the member of now leaves, and with it all that is on its way for them. */
export const stayOfMember = (): AbortSignal => stay.signal;

function endStay(): void {
  stay.abort();
  stay = new AbortController();
}

/** The member signs out: nothing more is written for them. */
export function endWriting(): void {
  writer = null;
  endStay();
}

/** Tells whether that is somebody else than before. */
export function setSignedIn(next: SignedIn | null): boolean {
  const before = member;
  member = next;
  writer = next ?? writer;
  const isAnother = before?.userId !== next?.userId || before?.businessId !== next?.businessId;
  if (before && isAnother) endStay();
  return isAnother;
}
