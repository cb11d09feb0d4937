/** An app that has not come to the front by then never will; nor does the phone always tell that one was left. */
const ON_THE_WAY_MS = 10_000;

let leftAt = Number.NEGATIVE_INFINITY;

/** Goes to another app and back, such as the camera: one at a time, so a second tap on the way there does nothing. */
export async function onErrand<Result>(go: () => Promise<Result>): Promise<Result | undefined> {
  const now = Date.now();
  if (now < leftAt + ON_THE_WAY_MS) return undefined;
  leftAt = now;
  try {
    return await go();
  } finally {
    leftAt = Number.NEGATIVE_INFINITY;
  }
}
