import { messageOf } from "../base/errors";
import { registerDataResetAbortController } from "../storage/dataEpoch";
import { followStoredKeys } from "../storage/followStoredKeys";
import { type Immediate, withStoredData } from "../storage/withStoredData";
import {
  findPhotoReading,
  forgetPhotoReading,
  notePhotoReading,
  type PhotoReading,
  READINGS_KEY,
  type ReadingKind,
  readPhotoReadings,
} from "./readings";
import { withReadingLock } from "./tripLock";

export interface ReadingRun {
  /** Ends when the reading is cancelled or the device's data goes. */
  readonly signal: AbortSignal;
  readonly onStage: (stage: string) => void;
  /** Writes what was read, and that it was. After a cancel, in whatever window, it writes nothing and fails. */
  readonly save: <T>(operation: () => Immediate<T>) => Promise<T>;
}

/** Reads the photos of one scan. Each subject brings its own. */
export type PhotoReaders = Readonly<Record<ReadingKind, (scanId: string, run: ReadingRun) => Promise<unknown>>>;

let current: Promise<void> | undefined;
const underWay = new Map<string, AbortController>();

/** Reads all photos that wait for it, one scan after the other. In one window of the device at a time. */
export function processAutomaticShoppingQueue(readers: PhotoReaders): Promise<void> {
  current ??= readWaiting(readers).finally(() => {
    current = undefined;
  });
  return current;
}

async function readWaiting(readers: PhotoReaders): Promise<void> {
  while (findNext()) {
    const hasRead = await withReadingLock(async () => {
      // Whoever read these was ended in the middle: nobody else can be at it now.
      for (let next = findNext(); next; next = findNext()) await readOne(next, readers);
    });
    if (!hasRead) return;
  }
}

const findNext = () => readPhotoReadings().find(({ state }) => state === "queued" || state === "reading");

async function readOne({ id, kind }: PhotoReading, readers: PhotoReaders): Promise<void> {
  const ending = new AbortController();
  const { signal } = ending;
  underWay.set(id, ending);
  const unregister = registerDataResetAbortController(ending);
  // Another window cancels it, or deletes what it is about.
  const unfollow = followStoredKeys([READINGS_KEY], () => {
    if (!findPhotoReading(id)) ending.abort(CANCELLED);
  });
  const note = (facts: Parameters<typeof notePhotoReading>[1]) => withStoredData(() => notePhotoReading(id, facts));
  const save: ReadingRun["save"] = (operation) =>
    withStoredData(() => {
      signal.throwIfAborted();
      if (!findPhotoReading(id)) throw CANCELLED;
      const result = operation();
      forgetPhotoReading(id);
      return result;
    });
  try {
    await note({ state: "reading", error: undefined });
    await readers[kind](id, { signal, save, onStage: (stage) => void note({ stage }).catch(() => undefined) });
  } catch (error) {
    if (signal.aborted || error === CANCELLED) return;
    const state = navigator.onLine === false ? "offline" : "failed";
    await note({ state, stage: undefined, error: messageOf(error, "The saved photos could not be processed.") });
  } finally {
    unregister();
    unfollow();
    underWay.delete(id);
  }
}

/** The photos stay, and can be read at any other time. */
export async function cancelPhotoReading(id: string): Promise<void> {
  underWay.get(id)?.abort(CANCELLED);
  await withStoredData(() => forgetPhotoReading(id));
}

const CANCELLED = new DOMException("Checking stopped. Photos are saved; retry when ready.", "AbortError");
