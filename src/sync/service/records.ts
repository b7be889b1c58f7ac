import type { MutationIntent } from "./mutationIntent";
import type { SyncRecordAddress } from "./recordKeys";
import type { StoredRecord } from "./serviceStore";

// What devices and their household's service tell each other about records.

/** The most that one page of records may weigh, unless it holds a single one. */
export const MAX_PULL_PAGE_BYTES = 384 * 1024;
export const MAX_PUSH_ENVELOPES = 200;
export const PULL_PAGE_SIZE = 500;
export const PRODUCT_STOCK_PROTOCOL_VERSION = 2;
export const MUTATION_INTENT_VERSION = 1;

/** One change of one record, as the device that made it keeps it until the household has it. */
interface SyncChange extends SyncRecordAddress {
  readonly schemaVersion: 2;
  readonly changeId: string;
  readonly recordKey: string;
  readonly storageKey: string;
  readonly operation: "upsert" | "delete";
  readonly recordRevision: number;
  /** The household's version that was changed; 0 for a record that it doesn't hold. */
  readonly baseServerRevision: number;
  /** The device's own count of its changes. */
  readonly localRevision: number;
  readonly originDeviceId: string;
  readonly changedAt: string;
  readonly mutationIntent: MutationIntent;
  /** The record was deleted before, and this device knew it: it is a new one under the same id. */
  readonly madeAnew?: true;
  readonly displayNameHint?: string;
  readonly valueFingerprint?: string;
  readonly valueBytes: number;
}

export interface SyncEnvelope {
  readonly protocolVersion: 1;
  readonly change: SyncChange;
  /** Null for a deletion. */
  readonly payload: unknown;
  readonly mediaObjects: readonly unknown[];
  readonly mediaReferences: readonly unknown[];
}

/** A record as the household holds it. */
export interface HouseholdServerRecord extends StoredRecord, SyncRecordAddress {
  /** Grows with each version of the record. */
  readonly serverRevision: number;
  readonly valueFingerprint?: string;
  readonly payload: unknown;
  /** What the service held was damaged. Whoever has the record sends it again. */
  readonly isLost?: true;
  /** A count that waits for the stock rows it has counted. */
  readonly pendingBinding?: true;
  /** How far each device's changes have been applied, so that a repeated one does nothing. */
  readonly mutationRevisions?: Readonly<Record<string, number>>;
  /** The version with which a deleted record was made anew. Older deletions don't mean it. */
  readonly madeAnewRevision?: number;
  readonly deletedAt?: string;
  readonly originDeviceId: string;
  readonly changedAt: string;
}

export interface ChangeAcknowledgement {
  readonly changeId: string;
  readonly recordKey: string;
  /** "conflict" is a refusal of this one record: its reason says why. */
  readonly status: "accepted" | "duplicate" | "received" | "conflict";
  readonly serverRevision: number;
  readonly acknowledgedAt: string;
  readonly reason?: string;
  /** The household's version differs from what was sent, and was written at this revision. */
  readonly canonicalHouseholdRevision?: number;
}

export interface HouseholdPushResult {
  readonly householdRevision: number;
  readonly acknowledgements: readonly ChangeAcknowledgement[];
  readonly conflictRecords: readonly HouseholdServerRecord[];
}

export interface HouseholdPullPage {
  readonly householdRevision: number;
  readonly records: readonly HouseholdServerRecord[];
  readonly hasMore: boolean;
  readonly nextAfterHouseholdRevision: number;
  /** Names the service's present run, for the next pull. */
  readonly serviceRun?: string;
}
