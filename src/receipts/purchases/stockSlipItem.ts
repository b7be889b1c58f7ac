import { isFilledText } from "../../base/guards";
import { createPrefixedId } from "../../base/ids";
import { roundTo, sumOf } from "../../base/numbers";
import { withoutAbsent } from "../../base/recordFields";
import { planDeviceProfileWrites } from "../../device/deviceProfile";
import { formatPantryQuantity } from "../../pantry/itemDisplay";
import { viewPantryItem } from "../../pantry/itemViews";
import { getPantryProfileDisplayName, isMasterPantryProfile } from "../../pantry/pantryNames";
import { PANTRY_KEYS, planPantryStateCommit, readStoredPantries } from "../../pantry/pantryState";
import { withLoadedPantries } from "../../pantry/stateChanges";
import { isPantryDateTrackingEnabled, readCapturePreferences } from "../../prices/capturePreferences";
import { currencyMinorUnitDigits } from "../../prices/currency";
import { PRICE_KEYS, planPurchasePrice } from "../../prices/priceLedger";
import { planShoppingListWrite, readShoppingItems, shoppingList } from "../../shopping/shoppingList";
import { readShoppingHistory } from "../../shopping/shoppingTrips";
import type { ShoppingTrip } from "../../shopping/tripRecords";
import { nextStockActionOrder } from "../../stock/actionOrder";
import type { PackageDateGroup } from "../../stock/packageDateGroups";
import { buildPurchaseLots, purchaseLineIdOf } from "../../stock/purchaseLots";
import { settlePurchases } from "../../stock/purchases/purchaseLines";
import { purchaseList } from "../../stock/purchases/purchaseStore";
import type {
  PurchaseEntry,
  PurchaseTargetFacts,
  PurchaseTargetPackage,
  PurchaseTargetPrice,
  PurchaseTargetRevision,
} from "../../stock/purchases/purchaseTargetRecords";
import { isSameCanonicalJson } from "../../stock/transactionFacts";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { writePlanned } from "../../storage/plannedWrite";
import type { StorageBatchEntry } from "../../storage/storedValues";
import { descriptionMemoryKey } from "../descriptionMemory";
import type { AutomaticReceiptItem, AutomaticShoppingState, AutomaticShoppingTrip } from "../receiptRecords";
import { listSlipLines, type SlipLine } from "../slips/slipLines";
import {
  planAutomaticShoppingWrite,
  readAutomaticShoppingStrict,
  requireAutomaticTrip,
  TRIPS_KEY,
  withTrip,
} from "../tripStore";
import { settleBoughtRows } from "./coveredRows";
import { findSlipAmount, type StockedFood, type TypedAmount } from "./slipAmount";

/** How one line of a slip comes into the pantry. */
export interface SlipItemChoice extends TypedAmount {
  readonly ingredientId: string;
  readonly pantryId: string;
  /** Absent keeps the packages without dates. */
  readonly dateGroups?: readonly PackageDateGroup[] | undefined;
}

export interface SavedPurchase {
  readonly purchase: PurchaseTargetRevision;
  /** What became of it, as a sentence. */
  readonly message: string;
}

const KEYS = [...new Set([...PANTRY_KEYS, ...PRICE_KEYS, TRIPS_KEY, shoppingList.key, STORAGE_KEYS.householdSettings])];

// Both are called within `withStoredData`, and throw the sentence that refuses them.

/**
 * Stocks one line of a slip: its purchase, its price and the shopping list, in one write. The very same purchase isn't saved
 * twice.
 */
export function stockSlipItem(tripId: string, itemId: string, choice: SlipItemChoice): SavedPurchase {
  return writePlanned(KEYS, () => {
    const slip = readSlip(tripId, itemId);
    const { trip, line, shoppingTrip } = slip;
    if (line.state === "kept") {
      throw new Error("Choose an unfinished receipt item to save its purchase input.");
    }
    if ((line.item.inventoryClass ?? "food") !== "food") {
      throw new Error("Keep this non-food item on the receipt without stocking it.");
    }
    const stored = readStoredPantries();
    const pantry = stored.current.value.profiles.find(({ id }) => id === choice.pantryId);
    if (stored.current.status === "malformed" || stored.stock.result.status === "malformed") {
      throw new Error("Your pantry could not be read. Your stock and photos were kept.");
    }
    if (!pantry || isMasterPantryProfile(pantry)) {
      throw new Error("Choose an available pantry before stocking this item.");
    }
    const ingredient = viewPantryItem(stored.current.value, choice.ingredientId);
    if (!ingredient) throw new Error("Choose an ingredient before saving this purchase.");
    const { packages, entry } = planPackages(line.item, choice, ingredient);
    const facts = withoutAbsent<PurchaseTargetFacts>({
      inventoryClass: "food",
      pantryId: pantry.id,
      ingredientId: ingredient.id,
      itemName: ingredient.name,
      quantity: roundTo(sumOf(packages.map(({ quantity }) => quantity)), 6),
      unit: ingredient.unit,
      packages,
      price: findPrice(line.item, trip, shoppingTrip),
    });
    const before = line.purchase;
    const destination = getPantryProfileDisplayName(pantry);
    if (before?.action === "stock-target" && isSameCanonicalJson(before.facts, facts)) {
      return { purchase: before, message: describePurchase(before, destination), writes: [] };
    }
    refuseOtherFood(before, facts);
    const { purchase, writes } = planPurchase(slip, { action: "stock-target", facts, entry });
    // A pantry that nobody looks at would hide what was just bought for it.
    const { loadedPantryIds } = stored.current.value;
    const isLoaded = loadedPantryIds.includes(pantry.id);
    const shown = withLoadedPantries(stored.current.value, [pantry.id, ...loadedPantryIds]);
    return {
      purchase,
      message: describePurchase(purchase, destination),
      writes: [...writes, ...(isLoaded ? [] : planPantryStateCommit(shown, undefined, stored).writes)],
    };
  });
}

/** Takes one purchase out of the stock again, with its price, and no other. */
export function undoSlipItem(tripId: string, itemId: string): SavedPurchase {
  return writePlanned(KEYS, () => {
    const slip = readSlip(tripId, itemId);
    const { purchase: before } = slip.line;
    if (!before) throw new Error("This purchase's original saved input is unavailable. Its stock was kept.");
    if (before.action === "undo-target") return { purchase: before, message: describePurchase(before), writes: [] };
    const { price: _price, ...facts } = before.facts;
    const { purchase, writes } = planPurchase(slip, { action: "undo-target", facts, entry: before.entry });
    return { purchase, message: describePurchase(purchase), writes };
  });
}

interface Slip {
  readonly tasks: AutomaticShoppingState;
  readonly trip: AutomaticShoppingTrip;
  readonly line: SlipLine;
  readonly shoppingTrip: ShoppingTrip;
  readonly purchases: readonly PurchaseTargetRevision[];
}

function readSlip(tripId: string, itemId: string): Slip {
  const tasks = readAutomaticShoppingStrict();
  const trip = requireAutomaticTrip(tasks, tripId);
  const { value: purchases, status } = purchaseList.read();
  if (status === "malformed") throw new Error("Saved purchases could not be read safely. Your stock was kept.");
  const line = listSlipLines(trip, purchases).find(({ item }) => item.id === itemId);
  const shoppingTrip = readShoppingHistory().value.find(({ id }) => id === tripId);
  if (!line || !shoppingTrip) throw new Error("This receipt's saved source is unavailable. Its stock was kept.");
  if (!trip.driveReceiptReview?.confirmedAt) {
    throw new Error("Confirm the receipt item and price pairings before stocking.");
  }
  return { tasks, trip, line, shoppingTrip, purchases };
}

/** The purchase itself, with all that follows from it and can't be worked out later. */
function planPurchase(
  { tasks, trip, line, shoppingTrip, purchases }: Slip,
  { entry, ...request }: Pick<PurchaseTargetRevision, "action" | "facts" | "entry">,
): { readonly purchase: PurchaseTargetRevision; readonly writes: readonly StorageBatchEntry[] } {
  const { profile, writes } = planDeviceProfileWrites();
  const capture = trip.captures.find(({ purpose }) => purpose === "receipt");
  if (!capture) throw new Error("This receipt item's original source is unavailable.");
  const { transactions } = readStoredPantries().stock.result.value;
  const { item } = line;
  const purchase = withoutAbsent<PurchaseTargetRevision>({
    id: createPrefixedId("stock-target"),
    version: 1,
    ...request,
    originDeviceId: profile.deviceId,
    localOrder: nextStockActionOrder({ transactions, purchases }, getDeviceStore()),
    requestedAt: new Date().toISOString(),
    source: withoutAbsent<PurchaseTargetRevision["source"]>({
      tripId: trip.id,
      purchaseOperationId: shoppingTrip.purchaseOperationId ?? trip.id,
      lineIndex: line.number - 1,
      itemId: item.id,
      captureId: capture.id,
      printedLineIndex: item.lineIndex,
      captureGroupId: shoppingTrip.receiptIdentity?.captureGroupId,
      imageDigest: capture.imageDigest,
    }),
    observesRevisionId: line.purchase?.id,
    entry,
  });
  const after = [...purchases, purchase];
  const ofTrip = (all: readonly PurchaseTargetRevision[]) =>
    settlePurchases(all).lines.flatMap(({ inForce }) => (inForce?.source.tripId === trip.id ? inForce : []));
  const list = readShoppingItems();
  const rows = settleBoughtRows(list.value, trip.shoppingItems ?? [], ofTrip(purchases), ofTrip(after));
  const known = rememberDescription(tasks, item, purchase, shoppingTrip);
  const isOpened = item.state === "later";
  const reopened = isOpened ? { ...item, state: "waiting" as const } : item;
  const state = isOpened ? withTrip(known, { ...trip, items: trip.items.with(line.number - 1, reopened) }) : known;
  return {
    purchase,
    writes: [
      ...writes,
      purchaseList.planWrite(after),
      ...planPurchasePrice(purchase, shoppingTrip),
      ...(list.status === "malformed" || rows === list.value ? [] : [planShoppingListWrite(rows)]),
      ...(state === tasks ? [] : [planAutomaticShoppingWrite(state)]),
    ],
  };
}

/** The next slip of this shop that says the same means the same food. */
function rememberDescription(
  state: AutomaticShoppingState,
  { description }: AutomaticReceiptItem,
  { action, facts }: PurchaseTargetRevision,
  { shopName }: ShoppingTrip,
): AutomaticShoppingState {
  const { ingredientId = "", itemName } = facts;
  const key = descriptionMemoryKey(shopName, description);
  if (action !== "stock-target" || state.descriptionMemory?.[key]?.ingredientId === ingredientId) return state;
  const remembered = { ingredientId, ingredientName: itemName, confirmedByUser: true } as const;
  return { ...state, descriptionMemory: { ...state.descriptionMemory, [key]: remembered } };
}

/** What is used names the packages of a purchase, so another food is another purchase. */
function refuseOtherFood(before: PurchaseTargetRevision | undefined, facts: PurchaseTargetFacts): void {
  if (before?.action !== "stock-target") return;
  if (before.facts.ingredientId === facts.ingredientId && before.facts.unit === facts.unit) return;
  throw new Error("This item is stocked as another ingredient. Undo that purchase first.");
}

function planPackages(
  item: AutomaticReceiptItem,
  { packageCount, size, unit, pieceSize = "medium", dateGroups }: SlipItemChoice,
  ingredient: StockedFood,
): { readonly packages: readonly PurchaseTargetPackage[]; readonly entry: PurchaseEntry } {
  const amount = findSlipAmount({ packageCount, size, unit, pieceSize }, ingredient);
  if (!amount.ok) throw new Error(amount.reason);
  const groups = checkDates(dateGroups, packageCount);
  const { quantity: total, unit: packageUnit } = amount;
  const packageQuantity = roundTo(total / packageCount, 6);
  const lots = buildPurchaseLots(
    {
      itemName: item.description,
      capture: {
        originalProductName: item.description,
        packageCount,
        packageQuantity,
        packageUnit,
        packageDates: groups?.map((group) => ({
          ...group,
          quantity: packageQuantity * group.packageCount,
          unit: packageUnit,
        })),
      },
    },
    {
      ingredientId: ingredient.id,
      ingredientName: ingredient.name,
      quantity: total,
      unit: packageUnit,
    },
    { purchaseLineId: purchaseLineIdOf(item.id, item.lineIndex) },
  );
  return {
    packages: lots.map(({ quantity, productName, bestBeforeDate, expiryDate }, at) =>
      withoutAbsent<PurchaseTargetPackage>({
        ordinal: at + 1,
        quantity,
        unit: packageUnit,
        productName: productName?.slice(0, 200),
        bestBeforeDate,
        expiryDate,
      }),
    ),
    entry: withoutAbsent<PurchaseEntry>({
      packageCount,
      count: amount.isEstimated ? { amountPerPackage: Number(size), size: pieceSize } : undefined,
      dateGroups: groups,
    }),
  };
}

function checkDates(dateGroups: SlipItemChoice["dateGroups"], packageCount: number) {
  if (!dateGroups?.some(({ bestBeforeDate, expiryDate }) => bestBeforeDate || expiryDate)) return undefined;
  if (!isPantryDateTrackingEnabled()) throw new Error("Enable Pantry date tracking to enter package dates for food.");
  if (sumOf(dateGroups.map((group) => group.packageCount)) === packageCount) return dateGroups;
  throw new Error("The date groups must contain the selected number of packages. Check Dates before stocking.");
}

/** What was paid, where the household keeps prices and the currency is known. */
function findPrice(
  { lineTotal, original }: AutomaticReceiptItem,
  { driveReceiptReview }: AutomaticShoppingTrip,
  { purchaseDateTime }: ShoppingTrip,
): PurchaseTargetPrice | undefined {
  const currency = driveReceiptReview?.currency;
  if (!readCapturePreferences().pricing || !isFilledText(currency) || lineTotal === undefined) return undefined;
  const { discount = 0 } = original;
  const scale = 10 ** currencyMinorUnitDigits(currency);
  const lineTotalMinor = Math.round(Number(((lineTotal - discount) * scale).toPrecision(15)));
  if (discount < 0 || discount > lineTotal || !Number.isSafeInteger(lineTotalMinor) || lineTotalMinor < 0) {
    throw new Error("Check the confirmed printed price before saving this item.");
  }
  return { lineTotalMinor, currency, purchaseDateTime };
}

/** "Butter successfully stocked to My Pantry. 500 g saved." */
export function describePurchase(
  { action, facts }: PurchaseTargetRevision,
  destination = "the selected Pantry",
): string {
  const { itemName, quantity, unit } = facts;
  return action === "undo-target"
    ? `${itemName} removed from stock. Other purchases are kept.`
    : `${itemName} successfully stocked to ${destination}. ${formatPantryQuantity(quantity, unit).text} saved.`;
}
