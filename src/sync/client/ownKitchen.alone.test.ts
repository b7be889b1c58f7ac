import { beforeEach, expect, test } from "vitest";
import { updateDeviceProfile } from "../../device/deviceProfile";
import { getCatalogueItems } from "../../pantry/catalogueItems";
import { addPantryIngredientsToProfile } from "../../pantry/membership";
import { savePantryItemStock } from "../../pantry/pantryOperations";
import { readPantryState } from "../../pantry/pantryState";
import type { SavedRecipe } from "../../recipes/recipeRecords";
import { readRecipeVault, writeRecipeVault } from "../../recipes/vault/vaultStore";
import { readSettingsRecords, saveSettingsRecords } from "../../settings/settings";
import { readStockLedgerQuantities } from "../../stock/stockLedger";
import { MY_PANTRY_ID } from "../../storage/keys";
import { applyMutationIntent, buildMutationIntent } from "../service/mutationIntent";
import { byText } from "../service/sharedStore";
import { readSyncClientState, writeSyncClientState } from "./clientState";
import { isBringingKitchen, keepOwnKitchen } from "./firstDownload";
import { unlinkProvendiHousehold } from "./leaving";
import { noteSharedChanges } from "./noteChanges";
import { withoutOwnEntries } from "./ownKitchen";
import { createTestHousehold, type Mishap, syncDevice, type TestDevice, use } from "./testing";
import { clearSyncOutbox, readSyncOutbox } from "./waitingChanges";

let home: TestDevice;
let phone: TestDevice;
let household: ReturnType<typeof createTestHousehold>;
const [flour, eggs, milk] = [...getCatalogueItems().keys()] as [string, string, string];

beforeEach(() => {
  noteSharedChanges();
  household = createTestHousehold(["Home", "Phone"]);
  [home, phone] = household.devices as [TestDevice, TestDevice];
  fill(home, eggs, "Soup", 2);
  fill(phone, flour, "Bread", 6);
});

function addFood(id: string): void {
  addPantryIngredientsToProfile([id], MY_PANTRY_ID);
  savePantryItemStock(id, { quantity: 500 });
}

/** A kitchen from before its device belonged to the household. */
function fill({ store }: TestDevice, food: string, title: string, servings: number): void {
  use(store);
  addFood(food);
  writeRecipeVault([
    { id: title, title, servings, ingredients: [], instructions: [], tags: [title] },
    { id: "both", title, servings, ingredients: [], instructions: [], tags: [title] },
  ] as unknown as SavedRecipe[]);
  saveSettingsRecords({ ...readSettingsRecords().merged, defaultRecipeServings: servings });
  clearSyncOutbox();
  keepOwnKitchen();
}

const sync = (device: TestDevice, mishap?: (action: "pull" | "push") => Mishap) =>
  syncDevice(device, household.service, mishap);

function readKitchen({ store }: TestDevice) {
  use(store);
  const { profiles } = readPantryState().value;
  const { ingredientIds = [] } = profiles.find(({ id }) => id === MY_PANTRY_ID) ?? {};
  return {
    foods: [flour, eggs, milk].filter((id) => ingredientIds.includes(id)),
    stocked: [flour, eggs, milk].filter((id) => readStockLedgerQuantities().has(id)),
    recipes: readRecipeVault()
      .value.map(({ id, title, tags }) => `${id}: ${title} ${[...tags].sort()}`)
      .sort(),
    servings: readSettingsRecords().merged.defaultRecipeServings,
  };
}

test.each([
  ["the household has its home base's kitchen already", ["home", "phone", "home", "phone"]],
  ["the phone is faster than the home base", ["phone", "home", "phone", "home"]],
])("a phone that joins through its app brings its kitchen: %s", async (_, order) => {
  for (const name of order) await sync(name === "home" ? home : phone);
  const first = order[0] === "home" ? { title: "Soup", servings: 2 } : { title: "Bread", servings: 6 };
  const both = readKitchen(home);
  expect(both).toEqual({
    foods: [flour, eggs],
    stocked: [flour, eggs],
    recipes: ["Bread: Bread Bread", "Soup: Soup Soup", `both: ${first.title} Bread,Soup`],
    servings: first.servings,
  });
  expect(readKitchen(phone)).toEqual(both);
  expect(isBringingKitchen()).toBe(false);
  expect(readSyncOutbox().changes).toEqual([]);
});

test("what is cut off halfway, and changed meanwhile, comes along as well", async () => {
  await sync(home);
  use(phone.store);
  addFood(milk);
  let count = 0;
  const failing = (action: "pull" | "push") => {
    count += 1;
    return action === "push" && count < 4 ? ("lost on the way back" as const) : undefined;
  };
  await expect(sync(phone, failing)).rejects.toThrow();
  for (const device of [phone, home, phone]) await sync(device);
  expect(readKitchen(home).foods).toEqual([flour, eggs, milk]);
  expect(readKitchen(phone)).toEqual(readKitchen(home));
});

test("a phone that has left, and joins the same household again in the same window, brings what it has by then", async () => {
  for (const device of [home, phone]) await sync(device);
  const link = readSyncClientState()!;
  await unlinkProvendiHousehold({ withoutService: true });
  const own = { id: "pie", title: "Pie", ingredients: [], instructions: [], tags: [] } as unknown as SavedRecipe;
  writeRecipeVault([...readRecipeVault().value, own]);
  updateDeviceProfile({ deploymentMode: "household", linkedHouseholdId: link.householdId });
  writeSyncClientState({ ...link, lastHouseholdRevision: 0, agreedAt: "later" });
  keepOwnKitchen();
  for (const device of [phone, home]) await sync(device);
  expect(readKitchen(home).recipes).toContain("pie: Pie ");
});

test("of a record that another device has just made, too, only the entries of joined lists are added", () => {
  const rules = { lists: { foods: byText, "shop/products": byText } };
  const own = { name: "Mine", foods: ["flour", "eggs"], shop: { products: ["Bread"] } };
  const previous = withoutOwnEntries(own, undefined, rules);
  const intent = buildMutationIntent({ previous, next: own, epoch: "e", revision: 1, rules });
  const held = { name: "Ours", foods: ["eggs"] };
  expect(applyMutationIntent(held, own, intent, rules)).toEqual({ name: "Ours", foods: ["flour", "eggs"] });
});
