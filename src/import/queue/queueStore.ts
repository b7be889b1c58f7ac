import { type DBSchema, deleteDB, type IDBPDatabase, type IDBPObjectStore, openDB } from "idb";
import { compareCodeUnits } from "../../base/order";
import { assertDataEpochCurrent, readDataEpoch } from "../../storage/dataEpoch";
import { announceRecipeQueue, isBeingDiscarded } from "./queueSignals";
import { type AutomaticRecipeJob, JOB_STATUSES } from "./recipeJob";
import { isAutomaticRecipeJob } from "./soundJob";

const DATABASE = "provendi-ai-automatic-recipes";

interface QueueSchema extends DBSchema {
  captures: {
    key: string;
    /** What comes out is checked before anybody gets it. */
    value: AutomaticRecipeJob;
    /** `importDraftId` holds only those whose import draft is still there. */
    indexes: { status: string; importDraftId: string };
  };
}

type CaptureStore<Mode extends IDBTransactionMode> = IDBPObjectStore<QueueSchema, ["captures"], "captures", Mode>;

/** All captures, the oldest first, without those that were discarded. */
export async function readAutomaticRecipeQueue(includeDiscarded = false): Promise<readonly AutomaticRecipeJob[]> {
  const jobs = await read((store) => store.getAll());
  return includeDiscarded ? jobs : jobs.filter(({ discarded }) => !discarded);
}

/** Those that may still have something to do, the discarded ones included. However many are finished, it costs the same. */
export function readUnfinishedRecipeJobs(): Promise<readonly AutomaticRecipeJob[]> {
  const statuses = JOB_STATUSES.filter((status) => status !== "completed");
  return read(async (store) =>
    (await Promise.all(statuses.map((status) => store.index("status").getAll(status)))).flat(),
  );
}

/** Those whose import draft is still there. */
export function readJobsWithImportDraft(): Promise<readonly AutomaticRecipeJob[]> {
  return read((store) => store.index("importDraftId").getAll());
}

export async function readAutomaticRecipeJob(id: string): Promise<AutomaticRecipeJob | undefined> {
  const [job] = await read(async (store) => [await store.get(id)]);
  return job;
}

/** Stores one capture whole. Fails for one that this window discards, unless it is what remains of it. */
export async function writeAutomaticRecipeJob(job: AutomaticRecipeJob): Promise<void> {
  const assertKept = () => {
    if (!job.discarded && isBeingDiscarded(job.id)) throw new DOMException("This recipe was discarded.", "AbortError");
  };
  assertKept();
  const epoch = readDataEpoch();
  assertDataEpochCurrent(epoch);
  await write("The recipe capture could not be saved.", (store) => {
    assertDataEpochCurrent(epoch);
    assertKept();
    return store.put(job);
  });
  announceRecipeQueue();
}

/** Puts these in place of all that is stored. */
export async function replaceAutomaticRecipeQueue(jobs: readonly AutomaticRecipeJob[]): Promise<void> {
  await write("Automatic recipe captures could not be restored.", (store) =>
    Promise.all([store.clear(), ...jobs.map((job) => store.put(job))]),
  );
  announceRecipeQueue();
}

/** For when the device's data is erased. */
export async function deleteAutomaticRecipeQueue(): Promise<void> {
  await deleteDB(DATABASE);
}

async function read(
  find: (store: CaptureStore<"readonly">) => Promise<readonly unknown[]>,
): Promise<readonly AutomaticRecipeJob[]> {
  const found = await withDatabase("Saved recipe captures could not be read.", (database) =>
    find(database.transaction("captures").store),
  );
  return found.filter(isAutomaticRecipeJob).sort((a, b) => compareCodeUnits(a.createdAt, b.createdAt));
}

function write(failure: string, change: (store: CaptureStore<"readwrite">) => Promise<unknown>): Promise<void> {
  return withDatabase(failure, async (database) => {
    const transaction = database.transaction("captures", "readwrite", { durability: "strict" });
    const ended = transaction.done.then(
      () => undefined,
      (error: unknown) => ({ error }),
    );
    try {
      await change(transaction.store);
    } catch (error) {
      try {
        transaction.abort();
      } catch {
        // It has ended already.
      }
      await ended;
      throw error;
    }
    const interruption = await ended;
    if (interruption) throw interruption.error;
  });
}

/** The browser's own failures become the sentence; others stay as they are. */
async function withDatabase<T>(failure: string, use: (database: IDBPDatabase<QueueSchema>) => Promise<T>): Promise<T> {
  const database = await openQueue();
  try {
    return await use(database);
  } catch (error) {
    if (!(error instanceof DOMException) || error.name === "AbortError") throw error;
    const advice = error.name === "QuotaExceededError" ? " This device has no room left for it." : "";
    throw new Error(`${failure}${advice}`, { cause: error });
  } finally {
    database.close();
  }
}

async function openQueue(): Promise<IDBPDatabase<QueueSchema>> {
  if (!globalThis.indexedDB) {
    throw new Error("This browser cannot save recipe captures. Try a supported browser.");
  }
  try {
    return await openDB<QueueSchema>(DATABASE, 1, {
      upgrade(database) {
        const store = database.createObjectStore("captures", { keyPath: "id" });
        store.createIndex("status", "status");
        store.createIndex("importDraftId", "importDraftId");
      },
      // Whoever erases the device's data doesn't wait for this window.
      blocking: (_current, _wanted, event) => (event.target as IDBDatabase).close(),
    });
  } catch (cause) {
    throw new Error("The recipe capture queue could not be opened.", { cause });
  }
}
