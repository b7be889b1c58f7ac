import { createPrefixedId } from "../../base/ids";
import { withoutAbsent } from "../../base/recordFields";
import { withTimeLimit } from "../../base/timeLimit";
import { nameOtherDevice, readDeviceProfile } from "../../device/deviceProfile";
import { withStoredData } from "../../storage/withStoredData";
import type { SlipReader } from "../receiptRecords";
import {
  changeAutomaticShopping,
  readAutomaticShopping,
  readAutomaticShoppingStrict,
  requireAutomaticTrip,
} from "../tripStore";

// A reading costs money, so one device of the household reads a slip: the one that photographed it, or the one where
// somebody takes it over.

function findSlipReader(tripId: string): SlipReader | undefined {
  return readAutomaticShopping().value.readers?.find(({ id }) => id === tripId);
}

/** The name of another device that reads a slip now. */
export function nameReaderElsewhere(readers: readonly SlipReader[] | undefined, tripId: string): string | undefined {
  const reader = readers?.find(({ id }) => id === tripId);
  const isElsewhere = reader && !reader.isOver && reader.deviceId !== readDeviceProfile().deviceId;
  return isElsewhere ? nameOtherDevice(reader.deviceName) || "Another device" : undefined;
}

/**
 * Notes that this device reads a slip from now on, or that it has ended every other reading, since somebody types the slip.
 * Called within `withStoredData`; a device on its own notes nothing.
 */
export function nameSlipReader(tripId: string, isOver?: true): string | undefined {
  const { deviceId, displayName: deviceName, linkedHouseholdId } = readDeviceProfile();
  if (!linkedHouseholdId) return undefined;
  const readingId = createPrefixedId("slip-reading");
  requireAutomaticTrip(readAutomaticShoppingStrict(), tripId);
  changeAutomaticShopping((state) => {
    const { readers = [] } = state;
    const before = readers.find(({ id }) => id === tripId);
    const after = before?.readingId;
    const reader = withoutAbsent<SlipReader>({ id: tripId, readingId, after, deviceId, deviceName, isOver });
    return { ...state, readers: before ? readers.map((one) => (one === before ? reader : one)) : [...readers, reader] };
  });
  return readingId;
}

/**
 * Takes a slip to be read here. The household decides between two devices; without a way to it this one goes on. Throws who
 * reads it otherwise.
 */
export async function claimSlipReading(tripId: string): Promise<string | undefined> {
  const isNew = findSlipReader(tripId) === undefined;
  const readingId = await withStoredData(() => nameSlipReader(tripId));
  if (!readingId) return undefined;
  const [{ syncProvendiHousehold }, { isRecordUnseen }, { buildSyncRecordKey }] = await Promise.all([
    import("../../sync/client/householdSync"),
    import("../../sync/client/waitingChanges"),
    import("../../sync/service/recordKeys"),
  ]);
  // Nobody else knows a slip that was photographed just now.
  const isUnseen = isNew && isRecordUnseen(buildSyncRecordKey("receipt-tasks", "receipt-task", tripId));
  if (!isUnseen) await syncProvendiHousehold().catch(() => undefined);
  const reader = findSlipReader(tripId);
  if (reader && reader.readingId !== readingId) {
    throw new Error(`${nameOtherDevice(reader.deviceName)} is reading this till slip.`);
  }
  return readingId;
}

const LONGEST_ASK_MS = 5000;

/**
 * Asks the household whether a slip that has been read is still this device's to read. What was paid for isn't lost to a
 * household that doesn't answer.
 */
export async function askForTakeOver(readingId: string | undefined): Promise<void> {
  if (readingId) await hearFromHousehold();
}

/** What the others at home have done with the slips, if they can be reached at once. */
export async function hearFromHousehold(): Promise<void> {
  if (!readDeviceProfile().linkedHouseholdId) return;
  const { syncProvendiHousehold } = await import("../../sync/client/householdSync");
  await withTimeLimit(LONGEST_ASK_MS, undefined, syncProvendiHousehold).catch(() => undefined);
}

/** Comes before what was read is stored: by then another device may have taken the slip over. */
export function requireSlipReading(tripId: string, readingId: string | undefined): void {
  if (!readingId || findSlipReader(tripId)?.readingId === readingId) return;
  throw new Error("Reading stopped during handover. Retry the saved photo to continue.");
}

/** Nobody waits for this device any more. */
export async function endSlipReading(readingId: string | undefined): Promise<void> {
  if (!readingId) return;
  await withStoredData(() => {
    changeAutomaticShopping((state) => {
      const { readers = [] } = state;
      if (!readers.some((one) => one.readingId === readingId)) return state;
      return {
        ...state,
        readers: readers.map((one) => (one.readingId === readingId ? { ...one, isOver: true } : one)),
      };
    });
  });
}
