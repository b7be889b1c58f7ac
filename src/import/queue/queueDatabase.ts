import { type DBSchema, type IDBPDatabase, type IDBPObjectStore, openDB } from "idb";
import type { AutomaticRecipeJob } from "./recipeJob";

const NAME = "provendi-ai-automatic-recipes";

interface QueueSchema extends DBSchema {
  captures: {
    key: string;
    /** What comes out is checked before anybody gets it. */
    value: AutomaticRecipeJob;
    /** `importDraftId` holds only those whose import draft is still there. */
    indexes: { status: string; importDraftId: string };
  };
}

export type RecipeQueueDatabase = IDBPDatabase<QueueSchema>;
export type CaptureStore<Mode extends IDBTransactionMode> = IDBPObjectStore<
  QueueSchema,
  ["captures"],
  "captures",
  Mode
>;

/** Opens the queue's database: made where there is none, or only if it is there already. */
export async function openRecipeQueue(): Promise<RecipeQueueDatabase>;
export async function openRecipeQueue(which: "existing"): Promise<RecipeQueueDatabase | undefined>;
export async function openRecipeQueue(which?: "existing"): Promise<RecipeQueueDatabase | undefined> {
  if (!globalThis.indexedDB) throw new Error("This browser cannot save recipe captures. Try a supported browser.");
  let isMissing = false;
  try {
    return await openDB<QueueSchema>(NAME, 1, {
      upgrade(database, _old, _new, transaction) {
        if (which) {
          isMissing = true;
          transaction.done.catch(() => undefined);
          transaction.abort();
          return;
        }
        const store = database.createObjectStore("captures", { keyPath: "id" });
        store.createIndex("status", "status");
        store.createIndex("importDraftId", "importDraftId");
      },
      // Whoever erases the device's data doesn't wait for this window.
      blocking: (_current, _wanted, event) => (event.target as IDBDatabase).close(),
    });
  } catch (cause) {
    if (isMissing) return undefined;
    throw new Error("The recipe capture queue could not be opened.", { cause });
  }
}

/** Whether anything is left to do: a recipe that isn't saved, or what a finished one has left behind. */
export async function hasPendingAutomaticRecipeCaptures(): Promise<boolean> {
  const database = await openRecipeQueue("existing");
  if (!database) return false;
  try {
    const { store } = database.transaction("captures");
    const [all, finished, drafts] = await Promise.all([
      store.count(),
      store.index("status").count("completed"),
      store.index("importDraftId").count(),
    ]);
    return all > finished || drafts > 0;
  } finally {
    database.close();
  }
}
