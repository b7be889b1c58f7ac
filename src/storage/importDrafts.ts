import { type DBSchema, type IDBPDatabase, type IDBPObjectStore, openDB } from "idb";
import { abortTransaction, completeTransaction } from "./databaseTransactions";
import { assertDataEpochCurrent, registerDataResetAbortController } from "./dataEpoch";

/** An imported recipe that waits on this device for its review. What comes out of the store is checked by its reader. */
export interface StoredImportDraft {
  readonly id: string;
  /** The data epoch in which it was stored. */
  readonly epoch: string;
  readonly bytes: number;
  readonly draft: unknown;
}

interface DraftSchema extends DBSchema {
  drafts: { key: string; value: StoredImportDraft };
}

type DraftStore = IDBPObjectStore<DraftSchema, ["drafts"], "drafts", "readwrite">;

const NOT_SAVED = "The original recipe could not be saved on this phone. Free some storage and try again.";

/**
 * Runs one transaction on the drafts: all of its work is kept, or none. A reset of the device's data ends it. The work
 * waits for nothing but the store.
 */
export async function withImportDraftStore<T>(epoch: string, work: (store: DraftStore) => Promise<T>): Promise<T> {
  assertDataEpochCurrent(epoch);
  const controller = new AbortController();
  const unregister = registerDataResetAbortController(controller);
  let database: IDBPDatabase<DraftSchema> | undefined;
  try {
    database = await openDraftDatabase();
    assertDataEpochCurrent(epoch);
    const result = await runTransaction(database, controller.signal, work);
    assertDataEpochCurrent(epoch);
    return result;
  } finally {
    unregister();
    database?.close();
  }
}

async function runTransaction<T>(
  database: IDBPDatabase<DraftSchema>,
  signal: AbortSignal,
  work: (store: DraftStore) => Promise<T>,
): Promise<T> {
  const transaction = database.transaction("drafts", "readwrite");
  const abort = () => abortTransaction(transaction);
  signal.addEventListener("abort", abort);
  try {
    return await completeTransaction(transaction, () => work(transaction.store));
  } catch (error) {
    if (signal.aborted) throw new DOMException("Import cancelled.", "AbortError");
    throw error instanceof DOMException ? new Error(NOT_SAVED, { cause: error }) : error;
  } finally {
    signal.removeEventListener("abort", abort);
  }
}

/** The connection closes when another window needs the database, and opens only once that one has left it. */
function openDraftDatabase(): Promise<IDBPDatabase<DraftSchema>> {
  return new Promise((resolve, reject) => {
    let isBlocked = false;
    const opened = openDB<DraftSchema>("provendi-ai-android-import-drafts-v1", 1, {
      upgrade: (database) => void database.createObjectStore("drafts", { keyPath: "id" }),
      blocked() {
        isBlocked = true;
        reject(new Error("Close another Provendi window and try again."));
      },
      blocking: (_current, _wanted, event) => (event.target as IDBDatabase).close(),
    });
    opened.then(
      (database) => (isBlocked ? database.close() : resolve(database)),
      (cause: unknown) => reject(new Error("Phone storage could not be opened.", { cause })),
    );
  });
}
