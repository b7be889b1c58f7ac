import { nextTask } from "../src/base/nextTask";

/** A photo of 3 MB. Whoever saves it doesn't look at what it shows. */
export function createLargePhoto(content: number): Blob {
  const bytes = new Uint8Array(2_900_000).map((_, at) => (at * 7919 * content) >> 5);
  return new Blob([bytes], { type: "image/jpeg" });
}

/** The longest time for which the page stands still during a work, in milliseconds. */
export async function longestBlock(work: () => Promise<unknown>): Promise<number> {
  let isAtWork = true;
  let longest = 0;
  const watching = (async () => {
    while (isAtWork) {
      const begun = performance.now();
      await nextTask();
      longest = Math.max(longest, performance.now() - begun);
    }
  })();
  await work();
  isAtWork = false;
  await watching;
  return longest;
}
