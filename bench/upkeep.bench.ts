import { createEmptyPantryState } from "../src/pantry/canonicalState";
import type { PantryStockItem } from "../src/pantry/pantryRecords";
import { migratePantryBuiltIns } from "../src/pantry/upkeep/builtInMigration";
import { processorTime } from "../src/testing/processorTime";
import type { Measurement } from "./measure";

/** A retired pantry comes back with so many ingredients of the household's own, each in a category of its own. */
function measureMigration(count: number, times = 1): number {
  const ids = Array.from({ length: count }, (_, at) => `pantry-custom-${at}`);
  const paths = ids.map((category) => ({ category, subCategory: "Own" }));
  const empty = createEmptyPantryState();
  const stores = {
    pantryState: {
      ...empty,
      stock: ids.map((id) => ({ id, isCustom: true, customCategory: id, customSubCategory: "Own" }) as PantryStockItem),
      profiles: [
        ...empty.profiles,
        { id: "scan-pantry", name: "Scanned", ingredientIds: ids, customCategoryPaths: paths },
      ],
    },
    householdSettings: { defaultLoadedPantryIds: ["scan-pantry"] },
    productProfiles: ids.map((id) => ({ id, defaultPantryProfileId: "scan-pantry" })),
    inboxRecords: [],
  };
  const migrate = () => migratePantryBuiltIns(stores, "2027-01-01T08:00:00.000Z");
  return processorTime(() => void Array.from({ length: times }, migrate), 50) / times;
}

export const measurements: Measurement[] = [
  {
    name: "retiring a pantry with 2,000 ingredients of the household's own",
    unit: "× 200",
    atMost: 15,
    run() {
      // As long together as the large one, or whatever interrupts them would count for much.
      measureMigration(200, 10);
      return measureMigration(2000) / measureMigration(200, 10);
    },
  },
];
