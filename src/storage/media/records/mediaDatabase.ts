import { type DBSchema, type IDBPDatabase, type IDBPObjectStore, openDB } from "idb";
import { abortTransaction } from "../../databaseTransactions";

/**
 * The records of the household's pictures, by their id. Cooking keeps its custom alarm sound in the same store. What
 * comes out of it is checked by the guards of each kind.
 */
interface MediaSchema extends DBSchema {
  media: { key: string; value: unknown };
}

export type MediaStore<Mode extends "readonly" | "readwrite"> = IDBPObjectStore<MediaSchema, ["media"], "media", Mode>;

/** What the user reads when the platform gives no reason of its own. */
export interface MediaMessages {
  readonly failed: string;
  /** For writes that the platform broke off. */
  readonly interrupted?: string;
  /** For a browser without such a database, and for one that doesn't open it. */
  readonly unsupported?: string;
  readonly closed?: string;
}

/**
 * Runs one transaction: either all of its work is kept, or none. The work waits for nothing but the store, or the
 * transaction ends under it. The connection closes right after, since an open one would block the device's erase.
 */
export async function withMediaStore<Mode extends "readonly" | "readwrite", T>(
  mode: Mode,
  messages: MediaMessages,
  work: (store: MediaStore<Mode>) => Promise<T>,
): Promise<T> {
  const database = await openMediaDatabase(messages);
  try {
    const transaction = database.transaction("media", mode);
    const ended = transaction.done.then(
      () => null,
      (cause: unknown) => new Error(messages.interrupted ?? messages.failed, { cause }),
    );
    try {
      const result = await explained(() => work(transaction.store), messages.failed);
      const interruption = await ended;
      if (interruption) throw interruption;
      return result;
    } catch (error) {
      abortTransaction(transaction);
      const interruption = await ended;
      throw (error as Error).name === "AbortError" ? (interruption ?? error) : error;
    }
  } finally {
    database.close();
  }
}

/** Every key that begins like this. */
export function keysOf(prefix: string): IDBKeyRange {
  return IDBKeyRange.bound(prefix, `${prefix}\uffff`);
}

/** The request's own failure if that says anything, else this message. */
export async function explained<T>(request: () => Promise<T>, message: string): Promise<T> {
  try {
    return await request();
  } catch (error) {
    throw error instanceof Error && error.message ? error : new Error(message, { cause: error });
  }
}

async function openMediaDatabase({
  unsupported = "This browser cannot store scanned product photos.",
  closed = "Scanned product photo storage could not be opened.",
}: MediaMessages): Promise<IDBPDatabase<MediaSchema>> {
  if (!globalThis.indexedDB) throw new Error(unsupported);
  return explained(
    () =>
      openDB<MediaSchema>("provendi-ai-media", 1, {
        upgrade(database) {
          if (!database.objectStoreNames.contains("media")) database.createObjectStore("media", { keyPath: "id" });
        },
      }),
    closed,
  );
}
