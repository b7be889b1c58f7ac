import { isRecord } from "../../base/guards";
import { readDeviceProfile } from "../../device/deviceProfile";
import { planStockLedgerWrite, readStoredStockLedger } from "../../stock/stockLedger";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { writePlanned } from "../../storage/plannedWrite";
import { readStoredValue, removeStoredValue, type StorageBatchEntry } from "../../storage/storedValues";
import { withStoredData } from "../../storage/withStoredData";
import { isAutomaticShoppingState } from "../receiptGuard";
import type { StoredShopping } from "../receiptRecords";
import { convertKitchen, type StoredKitchen } from "./convertKitchen";
import type { SavedPurchase } from "./countedPurchases";
import { joinPages } from "./joinPages";

const LISTS = {
  trips: STORAGE_KEYS.shoppingHistory,
  purchases: STORAGE_KEYS.stockPurchases,
  supplies: STORAGE_KEYS.kitchenConsumables,
  products: STORAGE_KEYS.productCatalogue,
  prices: STORAGE_KEYS.ingredientPriceLedger,
  list: STORAGE_KEYS.shoppingItems,
} as const;
const KEYS = [...Object.values(LISTS), STORAGE_KEYS.automaticShopping, STORAGE_KEYS.pantryStockLedger];

/** Makes today's records of an earlier version's purchases. Gives the names of what it did. */
export async function takeOverEarlierPurchases(): Promise<readonly string[]> {
  const damaged = await withStoredData(convertStoredPurchases);
  await joinPages();
  if (damaged.length > 0)
    console.warn(`[Provendi] Purchases that could not be read stay as they are: ${damaged.join(", ")}.`);
  return damaged.map((name) => `earlier-purchases-kept:${name}`);
}

function convertStoredPurchases(): readonly string[] {
  const saved = readSavedPurchases();
  const { takenIds, damaged } = writePlanned(KEYS, () => {
    const before = readKitchen();
    if (!before) return { takenIds: new Set<string>(), damaged: [], writes: [] };
    const { kitchen, ...converted } = convertKitchen(before, [...saved.values()], readDeviceProfile().deviceId);
    return { ...converted, writes: planWrites(before, kitchen) };
  });
  // What ends in between is done again: a purchase that is in the list isn't taken twice.
  for (const [key, { target }] of saved) {
    if (isRecord(target) && takenIds.has(String(target.revisionId))) removeStoredValue(key);
  }
  return damaged;
}

function readSavedPurchases(): ReadonlyMap<string, SavedPurchase> {
  const store = getDeviceStore();
  const keys = Array.from({ length: store?.length ?? 0 }, (_, at) => store!.key(at) ?? "");
  const saved = keys
    .filter((key) => key.startsWith(STORAGE_KEYS.earlierPurchases))
    .map((key) => [key, readStoredValue<SavedPurchase | null>(key, null, { validate: isRecord }).value] as const);
  return new Map(saved.flatMap(([key, value]) => (value ? [[key, value] as const] : [])));
}

/** Nothing where a part of it can't be read: the others would lose what it says of them. */
function readKitchen(): StoredKitchen | undefined {
  const lists = Object.entries(LISTS).map(
    ([name, key]) => [name, readStoredValue<readonly unknown[]>(key, [], { validate: Array.isArray })] as const,
  );
  const tasks = readStoredValue<StoredShopping>(
    STORAGE_KEYS.automaticShopping,
    { version: 1, trips: [], lines: [] },
    { validate: isAutomaticShoppingState },
  );
  const ledger = readStoredStockLedger();
  if ([...lists.map(([, read]) => read), tasks, ledger].some(({ status }) => status === "malformed")) return undefined;
  const values = Object.fromEntries(lists.map(([name, { value }]) => [name, value])) as Record<
    keyof typeof LISTS,
    readonly unknown[]
  >;
  const hasPrices = lists.some(([name, { status }]) => name === "prices" && status === "available");
  return { ...values, prices: hasPrices ? values.prices : undefined, tasks: tasks.value, ledger: ledger.value };
}

function planWrites(before: StoredKitchen, after: StoredKitchen): readonly StorageBatchEntry[] {
  const plan = (key: string, value: unknown, old: unknown): readonly StorageBatchEntry[] =>
    value === old ? [] : [{ key, serializedValue: JSON.stringify(value), value }];
  return [
    ...Object.entries(LISTS).flatMap(([name, key]) =>
      plan(key, after[name as keyof typeof LISTS], before[name as keyof typeof LISTS]),
    ),
    ...plan(STORAGE_KEYS.automaticShopping, after.tasks, before.tasks),
    ...(after.ledger === before.ledger ? [] : [planStockLedgerWrite(after.ledger)]),
  ];
}
