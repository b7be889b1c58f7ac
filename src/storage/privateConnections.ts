import { type DBSchema, type IDBPDatabase, type IDBPObjectStore, openDB } from "idb";

/** What this device knows of its connections to other services, by id. Erasing the device deletes the whole database. */
export const PRIVATE_CONNECTIONS_DATABASE = "provendi-ai-private-connections";

interface ConnectionsSchema extends DBSchema {
  connections: { key: string; value: unknown };
}

export type ConnectionsStore<Mode extends "readonly" | "readwrite"> = IDBPObjectStore<
  ConnectionsSchema,
  ["connections"],
  "connections",
  Mode
>;

/**
 * Runs one transaction: either all of its work is kept, or none. Its end resolves once the work is on the disk. The work
 * waits for nothing but the store, or the transaction ends under it.
 */
export async function withPrivateConnections<Mode extends "readonly" | "readwrite", T>(
  mode: Mode,
  work: (store: ConnectionsStore<Mode>) => Promise<T>,
): Promise<T> {
  const database = await openPrivateConnectionsDatabase();
  try {
    const transaction = database.transaction("connections", mode, { durability: "strict" });
    const ended = transaction.done.then(
      () => null,
      (error: unknown) => ({ error }),
    );
    let result: T;
    try {
      result = await work(transaction.store);
    } catch (error) {
      try {
        transaction.abort();
      } catch {
        // It has ended already.
      }
      await ended;
      throw error;
    }
    const failure = await ended;
    if (failure) throw failure.error;
    return result;
  } finally {
    database.close();
  }
}

async function openPrivateConnectionsDatabase(): Promise<IDBPDatabase<ConnectionsSchema>> {
  if (!globalThis.indexedDB) throw new Error("This browser cannot remember an AI connection.");
  try {
    return await openDB<ConnectionsSchema>(PRIVATE_CONNECTIONS_DATABASE, 1, {
      upgrade(database) {
        if (!database.objectStoreNames.contains("connections")) {
          database.createObjectStore("connections", { keyPath: "id" });
        }
      },
    });
  } catch (cause) {
    if (cause instanceof Error && cause.message) throw cause;
    throw new Error("The AI connection store could not be opened.", { cause });
  }
}
