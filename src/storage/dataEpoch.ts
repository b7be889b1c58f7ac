import { getDeviceStore, type KeyValueStore } from "./deviceStore";
import { STORAGE_KEYS } from "./keys";

/**
 * The data epoch changes whenever this device's data is erased. Long work notes it at the start, registers its abort
 * controller, and checks the epoch after every wait and before every write, so that nothing old reaches the new data.
 */
export const DATA_EPOCH_STORAGE_KEY = STORAGE_KEYS.dataEpoch;
/** Holds "yes" while any window erases the device's data. */
export const DATA_RESET_STORAGE_KEY = STORAGE_KEYS.dataReset;

let windowEpoch = "initial";
/** The epoch that a reset which erases nothing returns to. */
let epochBefore: string | undefined;
let resetsHere = false;
const controllers = new Set<AbortController>();

export function readDataEpoch(): string {
  return getDeviceStore()?.getItem(DATA_EPOCH_STORAGE_KEY) || windowEpoch;
}

/** Whether no window is erasing the device's data. */
export function isDeviceDataResetIdle(): boolean {
  return !resetsHere && getDeviceStore()?.getItem(DATA_RESET_STORAGE_KEY) !== "yes";
}

/** Throws an abort error when the data that the work started on is gone or going. */
export function assertDataEpochCurrent(epoch: string): void {
  if (isDeviceDataResetIdle() && readDataEpoch() === epoch) return;
  throw new DOMException("AI processing stopped because this device's data was reset.", "AbortError");
}

/** Has a reset abort this controller. Returns the function that takes it out again when the work ends. */
export function registerDataResetAbortController(controller: AbortController): () => void {
  controllers.add(controller);
  if (!isDeviceDataResetIdle()) controller.abort();
  return () => void controllers.delete(controller);
}

/** Starts a new epoch and stops the work of the old one. Only `runDeviceDataReset` calls this and the next. */
export function beginDataReset(store: KeyValueStore | null): void {
  epochBefore ??= readDataEpoch();
  windowEpoch = `reset-${Date.now()}-${Math.random().toString(36).slice(2)}`;
  resetsHere = true;
  mark(store, DATA_EPOCH_STORAGE_KEY, windowEpoch);
  mark(store, DATA_RESET_STORAGE_KEY, "yes");
  for (const controller of controllers) controller.abort();
}

export function endDataReset(store: KeyValueStore | null, hasFailed: boolean): void {
  if (hasFailed && epochBefore !== undefined && holdsData(store)) windowEpoch = epochBefore;
  epochBefore = undefined;
  mark(store, DATA_EPOCH_STORAGE_KEY, windowEpoch);
  store?.removeItem(DATA_RESET_STORAGE_KEY);
  resetsHere = false;
}

/** A store too full even for this is the one that most needs to be erased, so a failure stops nothing. */
function mark(store: KeyValueStore | null, key: string, text: string): void {
  try {
    store?.setItem(key, text);
  } catch (error) {
    console.error("[Provendi] Other windows could not be told that this device's data is being reset.", error);
  }
}

/** A refused erase leaves everything as it was. */
function holdsData(store: KeyValueStore | null): boolean {
  const marks: readonly unknown[] = [DATA_EPOCH_STORAGE_KEY, DATA_RESET_STORAGE_KEY];
  return (
    store !== null && Array.from({ length: store.length }, (_, at) => store.key(at)).some((key) => !marks.includes(key))
  );
}
