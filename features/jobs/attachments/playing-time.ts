function clock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}

/** How far a recording is, and how long it lasts once that is known. */
export const playingTime = (elapsed: number, duration: number): string =>
  duration > 0 ? `${clock(elapsed)} / ${clock(duration)}` : clock(elapsed);
