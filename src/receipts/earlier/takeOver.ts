/*
 * Converts the purchases that an earlier version stored into today's lists and writes them back in
 * one batch. A conversion works with pauses on one reading of the kitchen, and is stored if a
 * second reading still shows the same values; otherwise it starts over. Purchases kept under keys
 * of their own are joined in, and their keys are removed once they are in the list. When one of
 * the lists can't be read, nothing is converted.
 */
import { isRecord } from "../../base/guards";
import { type PausingWork, workAtOnce, workInTurns } from "../../base/nextTask";
import { readDeviceProfile } from "../../device/deviceProfile";
import { planStockLedgerWrite, readStoredStockLedger } from "../../stock/stockLedger";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { detachMedia } from "../../storage/media/detachedMedia";
import { listPhotoNames, type PhotoName } from "../../storage/photoNames";
import {
  readStoredValue,
  removeStoredValue,
  type StorageBatchEntry,
  writeStorageBatch,
} from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { isAutomaticShoppingState } from "../receiptGuard";
import type { StoredShopping } from "../receiptRecords";
import { convertKitchen, type StoredKitchen } from "./convertKitchen";
import type { SavedPurchase } from "./countedPurchases";

const LISTS = {
  trips: STORAGE_KEYS.shoppingHistory,
  purchases: STORAGE_KEYS.stockPurchases,
  supplies: STORAGE_KEYS.kitchenConsumables,
  products: STORAGE_KEYS.productCatalogue,
  prices: STORAGE_KEYS.ingredientPriceLedger,
  list: STORAGE_KEYS.shoppingItems,
  scans: STORAGE_KEYS.nativeScans,
} as const;

/** Makes today's records of an earlier version's purchases. Gives the names of what it did. */
export async function takeOverEarlierPurchases(): Promise<readonly string[]> {
  const damaged = await convertStoredPurchases();
  if (getDeviceStore()?.getItem(STORAGE_KEYS.earlierSlipAnswers)) {
    // Loaded only when there are old answers to take over, and run after the purchases have been
    // converted.
    await (await import("./review/compare/answerStore")).takeOverEarlierAnswers();
  }
  if (damaged.length > 0)
    console.warn(`[Provendi] Purchases that could not be read stay as they are: ${damaged.join(", ")}.`);
  return damaged.map((name) => `earlier-purchases-kept:${name}`);
}

const ATTEMPTS = 5;

/** Years of purchases take longer than a page may stand still, so they are worked out before the turn that stores them. */
async function convertStoredPurchases(): Promise<readonly string[]> {
  // With ATTEMPTS at 5 this loop makes four, and the fifth follows below without pauses.
  for (let attempt = 1; attempt < ATTEMPTS; attempt += 1) {
    const before = readKitchen();
    const conversion = await workInTurns(planConversion(before));
    // Comparing and storing share one turn, so that a write from another window doesn't fall
    // between them and get lost.
    const isStored = await withStoredData(() => isSameKitchen(before, readKitchen()) && storeConversion(conversion));
    if (isStored) return conversion.damaged;
  }
  // Somebody changes the same all the time.
  return withStoredData(() => {
    // Reading, converting and storing all happen in this one turn, so there is nothing to compare,
    // at the price of holding up the page.
    const conversion = workAtOnce(planConversion(readKitchen()));
    storeConversion(conversion);
    return conversion.damaged;
  });
}

interface Conversion {
  readonly writes: readonly StorageBatchEntry[];
  /** The keys of purchases that are in the household's list now. */
  readonly takenKeys: readonly string[];
  /** Photos that had a record of their own. Some are shown by others. */
  readonly photos: readonly PhotoName[];
  readonly damaged: readonly string[];
}

function* planConversion(before: StoredKitchen | undefined): PausingWork<Conversion> {
  // An unreadable kitchen gives an empty conversion. If it is still unreadable at the second
  // reading, that counts as unchanged and ends the attempts.
  if (!before) return { writes: [], takenKeys: [], photos: [], damaged: [] };
  const saved = readSavedPurchases();
  const { kitchen, takenIds, damaged } = yield* convertKitchen(
    before,
    [...saved.values()],
    readDeviceProfile().deviceId,
  );
  // A record is matched by the revision id inside it, not by its key. One that wasn't taken keeps
  // its key.
  const isTaken = ({ target }: SavedPurchase) => isRecord(target) && takenIds.has(String(target.revisionId));
  const takenKeys = [...saved].flatMap(([key, purchase]) => (isTaken(purchase) ? key : []));
  // Scans are compared as objects, so those that the conversion no longer hands back are the ones
  // whose photos get detached.
  const scans = new Set(kitchen.scans);
  const photos = listPhotoNames(
    STORAGE_KEYS.nativeScans,
    before.scans.filter((scan) => !scans.has(scan)),
  );
  return { writes: yield* planWrites(before, kitchen), takenKeys, photos, damaged };
}

/** What ends in between is done again: a purchase that is in the list isn't taken twice. */
function storeConversion({ writes, takenKeys, photos }: Conversion): true {
  // The lists go first. Were the keys removed before and the write then failed, those purchases
  // would be in neither place.
  writeStorageBatch(writes);
  for (const key of takenKeys) removeStoredValue(key);
  if (photos.length > 0) detachMedia(photos);
  return true;
}

function readSavedPurchases(): ReadonlyMap<string, SavedPurchase> {
  const store = getDeviceStore();
  const keys = Array.from({ length: store?.length ?? 0 }, (_, at) => store!.key(at) ?? "");
  const saved = keys
    .filter((key) => key.startsWith(STORAGE_KEYS.earlierPurchases))
    .map((key) => [key, readStoredValue<SavedPurchase | null>(key, null, { validate: isRecord }).value] as const);
  // A record that can't be read came back as null. It is left out here, so its key isn't removed
  // either.
  return new Map(saved.flatMap(([key, value]) => (value ? [[key, value] as const] : [])));
}

/**
 * One shared array, because isSameKitchen compares by identity: a new one at each reading would
 * make an absent list look changed every time.
 */
const NONE: readonly unknown[] = [];
const NO_TASKS: StoredShopping = { version: 1, trips: [], lines: [] };

/** Nothing where a part of it can't be read: the others would lose what it says of them. */
function readKitchen(): StoredKitchen | undefined {
  const lists = Object.entries(LISTS).map(
    ([name, key]) => [name, readStoredValue(key, NONE, { validate: Array.isArray })] as const,
  );
  const tasks = readStoredValue(STORAGE_KEYS.automaticShopping, NO_TASKS, { validate: isAutomaticShoppingState });
  const ledger = readStoredStockLedger();
  if ([...lists.map(([, read]) => read), tasks, ledger].some(({ status }) => status === "malformed")) return undefined;
  const values = Object.fromEntries(lists.map(([name, { value }]) => [name, value])) as Record<
    keyof typeof LISTS,
    readonly unknown[]
  >;
  // Prices stay undefined unless a ledger was there to read, so that the conversion can tell none
  // from an empty one.
  const hasPrices = lists.some(([name, { status }]) => name === "prices" && status === "available");
  return { ...values, prices: hasPrices ? values.prices : undefined, tasks: tasks.value, ledger: ledger.value };
}

/** An unchanged key gives the very same value. */
const isSameKitchen = (before: StoredKitchen | undefined, now: StoredKitchen | undefined) =>
  before === now || PARTS.every((name) => before?.[name] === now?.[name]);

const PARTS = [...(Object.keys(LISTS) as (keyof typeof LISTS)[]), "tasks", "ledger"] as const;

function* planWrites(before: StoredKitchen, after: StoredKitchen): PausingWork<readonly StorageBatchEntry[]> {
  const writes: StorageBatchEntry[] = [];
  for (const name of PARTS) {
    const value = after[name];
    // A list that the conversion hands back as the same object isn't written.
    if (value === before[name]) continue;
    if (name === "ledger") writes.push(planStockLedgerWrite(after.ledger));
    else {
      const key = name === "tasks" ? STORAGE_KEYS.automaticShopping : LISTS[name];
      writes.push({ key, serializedValue: JSON.stringify(value), value });
    }
    // Turning years of records into text takes long, so the work can pause after each changed
    // part.
    yield;
  }
  return writes;
}
