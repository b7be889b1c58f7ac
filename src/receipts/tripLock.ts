import { assertDataEpochCurrent, readDataEpoch } from "../storage/dataEpoch";
import { SHOPPING_PROCESSOR_LOCK, withNamedLockIfFree } from "../storage/locks";

/** What of the shopping is at work in this window. Reading and stocking never overlap, whatever the window. */
let atWork: "reading" | "stocking" | undefined;

/**
 * Stocks, undoes or deletes what was bought. While anything else of it is at work, it is refused at once: nobody waits
 * behind a reading of minutes.
 */
export async function withShoppingTripStockLock<T>(operation: () => Promise<T>): Promise<T> {
  if (atWork === "reading") throw new Error("A shopping trip is being read. Please wait for it to finish.");
  if (atWork === "stocking") {
    throw new Error("A shopping trip is being stocked or deleted. Please wait for it to finish.");
  }
  assertDataEpochCurrent(readDataEpoch());
  let outcome: { readonly value: T } | undefined;
  await takeTurn("stocking", async () => {
    outcome = { value: await operation() };
  });
  if (outcome) return outcome.value;
  throw new Error(
    "A shopping trip is being read, stocked or deleted in another window. Please try again when it finishes.",
  );
}

/** Reads photos unless anything else is at work, and says whether it did. */
export async function withReadingLock(operation: () => Promise<void>): Promise<boolean> {
  return !atWork && takeTurn("reading", operation);
}

async function takeTurn(work: typeof atWork, operation: () => Promise<void>): Promise<boolean> {
  atWork = work;
  try {
    return await withNamedLockIfFree(SHOPPING_PROCESSOR_LOCK, operation);
  } finally {
    atWork = undefined;
  }
}
