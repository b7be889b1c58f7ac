import { isText } from "../../base/guards";

/** How devices and service name a record: its domain, its type and its id. */
export interface SyncRecordAddress {
  readonly domain: string;
  readonly recordType: string;
  readonly recordId: string;
}

/** An id is stored several times beside its record, and nothing else bounds that. */
export const LONGEST_RECORD_ID = 1000;

export function buildSyncRecordKey(domain: string, recordType: string, recordId: string): string {
  return `${domain}:${recordType}:${encodeURIComponent(recordId)}`;
}

export function parseSyncRecordKey(recordKey: string): SyncRecordAddress | undefined {
  const [, domain, recordType, encodedId] = /^([^:]+):([^:]+):(.+)$/s.exec(recordKey) ?? [];
  if (!domain || !recordType || !encodedId) return undefined;
  try {
    return { domain, recordType, recordId: decodeURIComponent(encodedId) };
  } catch {
    return undefined;
  }
}

/** What earlier layouts shared and no household takes any more. */
const LOCAL_ONLY = {
  recordType: ["offline-shopping-capture", "pending-shopping-receipt", "active-shop", "recipe-book-selection"],
  domain: [
    "recipe-book-selection",
    "offline-shopping-capture",
    "offline-shopping-captures",
    "pending-shopping-receipt",
    "pending-shopping-receipts",
  ],
  storageKey: [
    "provendi-ai.loaded-recipe-book-ids",
    "provendi-ai.offline-shopping-captures.v1",
    "provendi-ai.pending-shopping-receipts.v1",
  ],
} as const;

/** Whether any of what is known of a record says that it never leaves its device. */
export function isLocalOnlySyncRecord(
  candidate: Partial<Record<keyof typeof LOCAL_ONLY | "recordKey", unknown>>,
): boolean {
  const isListed = (name: keyof typeof LOCAL_ONLY, value: unknown) =>
    (LOCAL_ONLY[name] as readonly unknown[]).includes(value);
  const address = isText(candidate.recordKey) ? parseSyncRecordKey(candidate.recordKey) : undefined;
  return (
    isListed("recordType", candidate.recordType) ||
    isListed("domain", candidate.domain) ||
    isListed("storageKey", candidate.storageKey) ||
    (address !== undefined && (isListed("recordType", address.recordType) || isListed("domain", address.domain)))
  );
}
