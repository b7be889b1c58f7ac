import { openDB } from "idb";

/** Whether this device has ever queued a recipe. Looking makes no database: a device that has read none has none. */
export async function hasPendingAutomaticRecipeCaptures(): Promise<boolean> {
  let isNew = false;
  try {
    const database = await openDB("provendi-ai-automatic-recipes", 1, {
      upgrade(_database, _old, _new, transaction) {
        isNew = true;
        transaction.done.catch(() => undefined);
        transaction.abort();
      },
    });
    const count = await database.count("captures").finally(() => database.close());
    return count > 0;
  } catch (cause) {
    if (isNew) return false;
    throw new Error("Saved recipe captures could not be read.", { cause });
  }
}
