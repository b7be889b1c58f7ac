import { resolveConnectedMilIngredientId } from "../../catalogue/catalogueData";
import { convertUnitQuantity } from "../../catalogue/units/convert";
import { planDeviceProfileWrites } from "../../device/deviceProfile";
import { formatPantryQuantity } from "../../pantry/itemDisplay";
import { viewPantryItem } from "../../pantry/itemViews";
import { holdIn } from "../../pantry/newStock";
import { getPantryProfileDisplayName } from "../../pantry/pantryNames";
import type { PantryItem } from "../../pantry/pantryRecords";
import { planPantryStateCommit, readPantryState, readStoredPantries } from "../../pantry/pantryState";
import { withStock } from "../../pantry/stateChanges";
import type { ScannedInboxRecord } from "../../products/inbox/inboxRecords";
import { planProductWrite, readProductCatalogueStrict } from "../../products/productCatalogue";
import { guessIngredientSource } from "../../products/productGroups";
import type { ProductRecord } from "../../products/productRecords";
import { planStockedProductProfile } from "../../products/stockedProduct";
import { nextStockActionOrder } from "../../stock/actionOrder";
import { movePackagesToFood } from "../../stock/foodMove";
import type { StockLot } from "../../stock/lots";
import { replayStockLedger } from "../../stock/replay";
import { applyStockLedgerQuantities, planStockLedgerWrite, readPantryStockLedger } from "../../stock/stockLedger";
import { STOCK_CORRECTION } from "../../stock/transactionRecord";
import { getDeviceStore } from "../../storage/deviceStore";
import type { StorageBatchEntry } from "../../storage/storedValues";

// A package whose food is corrected is still the one package: what is left of it moves from the food that it was taken for.

type ReviewedPackage = Pick<ScannedInboxRecord, "productProfileId" | "ingredientId" | "isCorrection">;

/** What is in stock of a corrected package as another food. */
export function listMisplacedLots(record: ReviewedPackage): readonly StockLot[] {
  const { productProfileId, ingredientId, isCorrection } = record;
  if (!productProfileId || !ingredientId || !isCorrection) return [];
  const foodId = resolveConnectedMilIngredientId(ingredientId);
  const { lots } = replayStockLedger(readPantryStockLedger().value);
  return lots.filter((lot) => lot.profileId === productProfileId && lot.ingredientId !== foodId && lot.quantity > 0);
}

/** Whether another device has moved a corrected package meanwhile: its record may have come back from one that was away. */
export function isMovedAlready(record: ReviewedPackage): boolean {
  const { productProfileId, isCorrection } = record;
  if (!productProfileId || !isCorrection || listMisplacedLots(record).length > 0) return false;
  return readPantryStockLedger().value.transactions.some(
    ({ sourceId, productAllocations }) =>
      sourceId?.startsWith(`${STOCK_CORRECTION}:`) &&
      productAllocations?.some(({ profileId }) => profileId === productProfileId),
  );
}

/** "300 g are in stock as Margarine", or "" for a package that came in. */
export function describeMisplacedStock(record: ReviewedPackage): string {
  if (isMovedAlready(record)) return "Nothing is left to move";
  const { value: state } = readPantryState();
  const amounts = new Map<string, number>();
  for (const { ingredientId, quantity } of listMisplacedLots(record)) {
    amounts.set(ingredientId, (amounts.get(ingredientId) ?? 0) + quantity);
  }
  const parts = [...amounts].map(([id, quantity]) => {
    const food = viewPantryItem(state, id);
    return `${formatPantryQuantity(quantity, food?.unit ?? "").text} are in stock as ${food?.name ?? "another food"}`;
  });
  return parts.join(", ");
}

interface FoodCorrection {
  readonly lots: readonly StockLot[];
  /** Makes the same cause on every device that corrects the same. */
  readonly cause: string;
  readonly profileId: string;
  /** What the package holds, which may be new. */
  readonly ingredient: PantryItem;
  readonly pantryIds: readonly string[];
  readonly products?: readonly ProductRecord[];
  readonly now: string;
}

/** Moves what is left of a package to its food. Its price stays as it was noted. Throws the sentence that refuses it. */
export function planFoodCorrection(correction: FoodCorrection): {
  readonly pantryName: string;
  /** What has moved, as people read it. */
  readonly amount: string;
  readonly writes: readonly StorageBatchEntry[];
} {
  const { lots, cause, profileId, ingredient, pantryIds, now } = correction;
  const { id: ingredientId, name: ingredientName, unit } = ingredient;
  const stored = readStoredPantries();
  const state = stored.current.value;
  const pantry = state.profiles.find(({ id }) => id === pantryIds[0]);
  if (!pantry) throw new Error("Choose an available pantry before stocking this item.");

  const before = readProductCatalogueStrict();
  const { products = before } = correction;
  const ingredientSource = guessIngredientSource(ingredientId);
  const food = { ingredientId, ingredientName, ingredientSource };
  const product = planStockedProductProfile({ ...food, profileId, productName: ingredientName }, products, now);

  const { profile: device, writes } = planDeviceProfileWrites();
  const { result } = stored.stock;
  const convert = (quantity: number, fromUnit: string) => {
    const converted = convertUnitQuantity({ quantity, fromUnit, toUnit: unit, ingredientId, ingredientName });
    if (converted.ok) return converted.quantity;
    const text = formatPantryQuantity(quantity, fromUnit).text;
    throw new Error(`${text} of it can't be counted as ${ingredientName}. Correct both amounts in Pantry.`);
  };
  const ledger = movePackagesToFood(result.value, lots, { ...food, unit, productId: product.groupId, convert }, cause, {
    originDeviceId: device.deviceId,
    now: Date.parse(now),
    nextLocalOrder: nextStockActionOrder(result.value, getDeviceStore()),
  });
  const moved = { ...result, value: ledger };
  const held = pantryIds.reduce((next, id) => holdIn(next, id, ingredientId), withStock(state, [ingredient]));
  const commit = planPantryStateCommit({ ...held, stock: applyStockLedgerQuantities(held.stock, moved) }, undefined, {
    ...stored,
    stock: { result: moved, writes: [planStockLedgerWrite(ledger)] },
  });
  const arrived = commit.state.stock.find(({ id }) => id === ingredientId)!.quantity - ingredient.quantity;
  return {
    pantryName: getPantryProfileDisplayName(pantry),
    amount: formatPantryQuantity(arrived, unit).text,
    writes: [
      ...commit.writes,
      ...writes.filter(({ key }) => !commit.writes.some((write) => write.key === key)),
      ...(product.profiles === before || product.writes.length > 0 ? product.writes : [planProductWrite(products)]),
    ],
  };
}
