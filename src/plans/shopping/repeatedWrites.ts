const FIRST_WAIT_MS = 2000;
const LONGEST_WAIT_MS = 60_000;

/**
 * A window that still runs an older build may put back what was just written, for ever. So the same text is written again
 * only after a while, which doubles each time, until it has stood for as long.
 */
export function createRepeatBrake() {
  let last = "";
  let waitMs = 0;
  let freeAt = 0;
  return {
    /** How long the text has to wait. */
    findWait: (text: string, now: number) => (text === last ? Math.max(0, freeAt - now) : 0),
    /** After each look at what there is to write: the text that was written, or an empty one where all was right. */
    note(text: string, now: number): void {
      if (text === "" && now < freeAt) return;
      waitMs = text !== "" && text === last ? Math.min(2 * waitMs, LONGEST_WAIT_MS) : FIRST_WAIT_MS;
      freeAt = text === "" ? 0 : now + waitMs;
      last = text;
    },
  };
}
