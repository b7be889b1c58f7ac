import { readProductStockSnapshot, saveIngredientStockEdit } from "../src/pantry/stockEditing";
import { savedProduct } from "../src/products/testing";
import { STORAGE_KEYS } from "../src/storage/keys";
import { installDeviceStore } from "../src/testing/deviceStore";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

const FLOUR = "ING-000017";

export const measurements: Measurement[] = [
  {
    name: "saving a product beside 2,000 others",
    unit: "× the same beside 200",
    atMost: 12,
    run: () => measureSave(2_000) / measureSave(200),
  },
  {
    name: "the stored text that is read most often while an ingredient with products opens",
    unit: "times",
    atMost: 1,
    atLeast: 1,
    run: countRepeatedReads,
  },
];

/** A household that keeps this many products, a few for each of its ingredients. */
function fillStore(count: number): Storage {
  const store = installDeviceStore(100_000_000);
  const products = Array.from({ length: count }, (_, index) =>
    savedProduct(`brand ${index}`, { ingredientId: index < 4 ? FLOUR : `ING-${100_000 + Math.floor(index / 4)}` }),
  );
  store.setItem(STORAGE_KEYS.productCatalogue, JSON.stringify(products));
  return store;
}

function measureSave(count: number): number {
  fillStore(count);
  let quantity = 0;
  const save = () => {
    const { ingredient, products } = readProductStockSnapshot(FLOUR);
    const { productId, name } = products[0]!;
    quantity += 1;
    saveIngredientStockEdit({
      ingredientId: FLOUR,
      productId,
      quantity,
      productDraft: {
        kind: "product",
        groupId: productId,
        productName: name,
        ingredientId: FLOUR,
        ingredientName: ingredient.name,
        ingredientSource: "mil",
        notes: `Saved ${quantity} times`,
      },
      ingredientUpdate: {},
    });
  };
  return processorTime(save, 31);
}

function countRepeatedReads(): number {
  const store = fillStore(200);
  const { getItem } = store;
  const reads = new Map<string, number>();
  store.getItem = (key) => {
    reads.set(key, (reads.get(key) ?? 0) + 1);
    return getItem.call(store, key);
  };
  readProductStockSnapshot(FLOUR);
  return Math.max(...reads.values());
}
