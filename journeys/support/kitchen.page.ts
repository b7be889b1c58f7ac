import { createElement } from "react";
import { createRoot } from "react-dom/client";
import { createHousehold } from "../../bench/household";
import { savePantryItemStock } from "../../src/pantry/pantryOperations";
import { readPantryItems } from "../../src/pantry/pantryReaders";
import { readIngredientPriceLedger } from "../../src/prices/priceLedger";
import { changeNativeScans } from "../../src/products/scans/nativeScans";
import type { ScanKind } from "../../src/products/scans/scanRecords";
import { createBlankManualRecipe } from "../../src/recipes/blankRecipe";
import { createRecipeBook } from "../../src/recipes/bookEditing";
import { useRecipeBookStructure } from "../../src/recipes/screen/useRecipeBookStructure";
import { deleteSavedRecipe } from "../../src/recipes/vault/deleteRecipe";
import { saveEditedRecipe } from "../../src/recipes/vault/saveEditedRecipe";
import { saveNewRecipeToVault } from "../../src/recipes/vault/vaultSaves";
import { readRecipeVault } from "../../src/recipes/vault/vaultStore";
import { supplyList } from "../../src/shopping/shopChecklist";
import { readShoppingItems } from "../../src/shopping/shoppingList";
import { readShoppingHistory } from "../../src/shopping/shoppingTrips";
import {
  appendPantryStockTransactions,
  readPantryStockLedger,
  readStockLedgerQuantities,
} from "../../src/stock/stockLedger";
import { clearStorageExceptDataEpoch, runDeviceDataReset } from "../../src/storage/deviceReset";
import { STORAGE_KEYS } from "../../src/storage/keys";
import { readRecipeDisplayMedia } from "../../src/storage/media/records/displayMedia";
import { saveScanPhotos } from "../../src/storage/media/scanPhotoSets";
import { writeStorageBatch } from "../../src/storage/storedValues";
import { withStoredData } from "../../src/storage/withStoredData";

// What journeys do in a page of their own where the app's screens would take them too long, or have no button for it.

const SALT = { id: "ING-000001", unit: "g" };

export function fill(recipes: number, stockRows: number): Promise<void> {
  const household = createHousehold();
  const entries = [
    { key: STORAGE_KEYS.recipes, serializedValue: JSON.stringify(household.recipes(recipes)) },
    { key: STORAGE_KEYS.pantryStockLedger, serializedValue: household.stockLedger(stockRows) },
  ];
  return withStoredData(() => writeStorageBatch(entries));
}

/** Gives the first recipe a picture, deletes the last one and counts the salt. */
export async function change(picture: string, salt: number): Promise<void> {
  const recipes = readRecipeVault().value;
  await saveEditedRecipe({ ...recipes[0]!, thumbnailUrl: picture });
  await deleteSavedRecipe(recipes.at(-1)!.id);
  await withStoredData(() => savePantryItemStock(SALT.id, { quantity: salt }));
}

/** What `fill` and `change` have left. */
export async function read() {
  const recipes = readRecipeVault().value;
  const picture = await readRecipeDisplayMedia(recipes[0]?.displayImageMediaId ?? "");
  const salt = readPantryItems().value.find(({ id }) => id === SALT.id)?.quantity;
  return { recipes: recipes.length, picture: picture?.imageDataUrl, salt };
}

export function eraseDevice(): Promise<void> {
  return runDeviceDataReset(() => withStoredData(() => clearStorageExceptDataEpoch()));
}

/** Adds a gram of salt and a recipe again and again, as people and services do: now and then. */
export async function keepAdding(window: string, stockRows: number, recipes: number): Promise<void> {
  for (let count = 0; count < stockRows; count += 1) {
    await new Promise((resolve) => setTimeout(resolve, Math.random() * 100));
    const id = `${window} ${count}`;
    await withStoredData(() => {
      const quantity = readStockLedgerQuantities().get(SALT.id) ?? 0;
      const purchase = { kind: "purchase", sourceId: id } as const;
      appendPantryStockTransactions([{ ...SALT, quantity }], [{ ...SALT, quantity: quantity + 1 }], purchase);
      if (count < recipes) saveNewRecipeToVault({ ...createBlankManualRecipe(), title: id });
    });
  }
}

/** What `keepAdding` has added, in any window. */
export function readAdded() {
  const bought = readPantryStockLedger().value.transactions.filter((row) => row.ingredientId === SALT.id);
  return {
    stockRows: bought.map(({ sourceId }) => sourceId).sort(),
    recipes: readRecipeVault()
      .value.map(({ title }) => title)
      .sort(),
    salt: readStockLedgerQuantities().get(SALT.id),
  };
}

/** Keeps photos as an installed app of an earlier version had sent them, with what it made out by itself. */
export async function receiveScan(kind: ScanKind, photos: readonly string[], members: object = {}): Promise<void> {
  const id = `sent-${Date.now()}`;
  const files = photos.map(async (photo) => (await fetch(photo)).blob());
  await saveScanPhotos(id, await Promise.all(files));
  const now = new Date().toISOString();
  const times = { capturedAt: now, updatedAt: now };
  const scan = { schemaVersion: 1, id, kind, pageCount: photos.length, sourceDeviceId: "phone", ...times } as const;
  await withStoredData(() => changeNativeScans((scans) => [{ ...scan, nativeScanMediaId: id, ...members }, ...scans]));
}

export async function makeBook(name: string): Promise<void> {
  await withStoredData(() => createRecipeBook(name));
}

export function showBooks(): void {
  createRoot(document.body).render(createElement(Books));
}

/** Drawn by itself, so that nothing but its own following shows it what is new. */
function Books() {
  return useRecipeBookStructure().books.map(({ id, name }) => createElement("p", { key: id }, name));
}

/** What there is of everything, supplies among it, by its id. */
export function readHeld(): Readonly<Record<string, number>> {
  const food = readPantryItems().value.filter(({ quantity }) => quantity > 0);
  const supplies = supplyList.read().value;
  return Object.fromEntries([
    ...food.map(({ id, quantity }) => [id, quantity]),
    ...supplies.map(({ id, lastRecordedAmount = 0 }) => [id, lastRecordedAmount]),
  ]);
}

/** What there is of shopping: how many trips, what was paid for each of their lines, and what is on the list. */
export function readShopping() {
  const prices = readIngredientPriceLedger().value.filter((price) => !price.voidedAt && !price.supersededByEntryId);
  return {
    trips: readShoppingHistory().value.length,
    prices: prices.map(({ lineTotalMinor }) => lineTotalMinor).sort((a, b) => a - b),
    list: readShoppingItems().value.map(({ name }) => name),
  };
}
