import { isFilledText, isFiniteNumber, isOneOf, isRecord, isText } from "../../base/guards";
import { SYNC_TRANSPORTS, type SyncTransport } from "../../device/deviceProfile";
import { notifyStorageChange } from "../../storage/changeBus";
import { STORAGE_KEYS } from "../../storage/keys";
import {
  readStoredValue,
  removeStoredValue,
  type StorageBatchEntry,
  writeStoredValue,
} from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { withSpareRoom } from "./spareRoom";
import { createUnsavedCopy } from "./unsavedCopy";

const CONNECTION_STATES = ["offline", "syncing", "up-to-date", "needs-attention"] as const;
export type ConnectionState = (typeof CONNECTION_STATES)[number];

/** This device's link to its household. */
export interface SyncClientState {
  readonly schemaVersion: 1;
  readonly transport: SyncTransport;
  readonly householdId: string;
  readonly householdName: string;
  /** How far the household's records have been fetched. */
  readonly lastHouseholdRevision: number;
  readonly sharedScanCapturePullRevision?: number;
  readonly connectionState: ConnectionState;
  readonly lastAttemptAt?: string;
  readonly lastSyncAt?: string;
  readonly lastError?: string;
  /** What this device is called by now. Its household has still to be told. */
  readonly untoldName?: string;
  /** When the user agreed that this device and its household share one kitchen. */
  readonly agreedAt?: string;
  /** The run of the household's service that answered last. */
  readonly serviceRun?: string;
  /**
   * This device has lost records of its household, and they aren't all here again. "marked": the record index says which.
   * "unknown": it has lost that, too.
   */
  readonly lost?: "marked" | "unknown";
  /** Which photos have to wait, and why. */
  readonly photoTrouble?: string;
  /** The build that exchanged records last: another one may take what this one couldn't. */
  readonly build?: string;
  /** The code that this device has open for another one. */
  readonly pairingCode?: string;
  /** By the service's clock, and by this device's own. They may be hours apart. */
  readonly pairingExpiresAt?: string;
  readonly pairingEndsAt?: string;
}

const LONGEST_ERROR = 1000;
const OPTIONAL_TEXTS = [
  "lastAttemptAt",
  "lastSyncAt",
  "lastError",
  "untoldName",
  "agreedAt",
  "serviceRun",
  "lost",
  "build",
  "photoTrouble",
  "pairingCode",
  "pairingExpiresAt",
  "pairingEndsAt",
] as const satisfies (keyof SyncClientState)[];

const unsaved = createUnsavedCopy<SyncClientState>(STORAGE_KEYS.syncClientState);

/** An unreadable state counts as none: the device is then not linked. */
export function readSyncClientState(): SyncClientState | undefined {
  const validate = { validate: isSyncClientState };
  return (
    unsaved.get() ??
    readStoredValue<SyncClientState | undefined>(STORAGE_KEYS.syncClientState, undefined, validate).value
  );
}

/** For a link that has to be kept: fails when the store refuses. Called within `withStoredData`, as are the next. */
export function writeSyncClientState(state: SyncClientState): void {
  writeStoredValue(STORAGE_KEYS.syncClientState, normalizeSyncClientState(state));
  unsaved.drop();
}

/** The entry that stores the link, for what has to be written together with it. */
export function planClientStateWrite(state: SyncClientState): StorageBatchEntry {
  return { key: STORAGE_KEYS.syncClientState, serializedValue: JSON.stringify(normalizeSyncClientState(state)) };
}

/** For how the connection stands: without room in the store, this window alone remembers it. */
export function saveSyncClientState(state: SyncClientState): void {
  try {
    withSpareRoom(() => writeSyncClientState(state));
  } catch {
    unsaved.keep(normalizeSyncClientState(state));
    notifyStorageChange(STORAGE_KEYS.syncClientState);
  }
}

export function clearSyncClientState(): void {
  unsaved.drop();
  removeStoredValue(STORAGE_KEYS.syncClientState);
}

/** Changes some members of the link as it stands by then, unless the device has left that household meanwhile. */
export function changeSyncClientState(householdId: string, change: Partial<SyncClientState>): Promise<void> {
  return withStoredData(() => {
    const state = readSyncClientState();
    if (state?.householdId === householdId) saveSyncClientState({ ...state, ...change });
  });
}

function normalizeSyncClientState(state: SyncClientState): SyncClientState {
  const { transport, householdId, householdName, lastHouseholdRevision, connectionState } = state;
  const { sharedScanCapturePullRevision: scans } = state;
  const texts = OPTIONAL_TEXTS.flatMap((name) => (state[name] ? [[name, state[name]?.slice(0, LONGEST_ERROR)]] : []));
  return {
    schemaVersion: 1,
    transport,
    householdId,
    householdName,
    lastHouseholdRevision,
    ...(Number.isSafeInteger(scans) && scans! >= 0 && { sharedScanCapturePullRevision: scans }),
    connectionState,
    ...Object.fromEntries(texts),
  };
}

function isSyncClientState(value: unknown): value is SyncClientState {
  return (
    isRecord(value) &&
    value.schemaVersion === 1 &&
    isOneOf(value.transport, SYNC_TRANSPORTS) &&
    isFilledText(value.householdId) &&
    isText(value.householdName) &&
    isFiniteNumber(value.lastHouseholdRevision) &&
    isOneOf(value.connectionState, CONNECTION_STATES)
  );
}
