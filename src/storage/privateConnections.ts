import { type DBSchema, type IDBPDatabase, type IDBPObjectStore, openDB } from "idb";
import { completeTransaction } from "./databaseTransactions";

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

/** Does the work in one transaction, and keeps all of it or none. */
export async function withPrivateConnections<Mode extends "readonly" | "readwrite", T>(
  mode: Mode,
  work: (store: ConnectionsStore<Mode>) => Promise<T>,
): Promise<T> {
  const database = await openPrivateConnectionsDatabase();
  try {
    const transaction = database.transaction("connections", mode, { durability: "strict" });
    return await completeTransaction(transaction, () => work(transaction.store));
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
