import { beforeEach, expect, test } from "vitest";
import { readDeviceProfile } from "../../device/deviceProfile";
import { getCatalogueItems } from "../../pantry/catalogueItems";
import { savePantryItemStock } from "../../pantry/pantryOperations";
import { savePantryStockItems } from "../../pantry/pantryState";
import { saveIngredientStockEdit } from "../../pantry/stockEditing";
import { pantryItem } from "../../recipes/testing";
import { nextStockActionOrder } from "../../stock/actionOrder";
import { purchaseList } from "../../stock/purchases/purchaseStore";
import { purchaseOf } from "../../stock/purchases/testing";
import { readPantryStockLedger, readStockLedgerQuantities, STOCK_KEYS } from "../../stock/stockLedger";
import { getDeviceStore } from "../../storage/deviceStore";
import { STORAGE_KEYS } from "../../storage/keys";
import { writeStorageBatch } from "../../storage/storedValues";
import { noteSharedChanges } from "./noteChanges";
import { createTestHousehold, syncDevice, type TestDevice, use } from "./testing";

const flour = pantryItem("Flour", 0);
const readAmount = () => readStockLedgerQuantities().get(flour.id);

const count = (quantity: number) => savePantryItemStock(flour.id, { quantity });
const correct = (quantity: number) =>
  saveIngredientStockEdit({ ingredientId: flour.id, stockScope: "total", quantity, ingredientUpdate: {} });
const cook = (left: number) =>
  savePantryStockItems([{ ...flour, quantity: left }], {
    kind: "cook-deduction",
    sourceId: `dinner that left ${left}`,
  });

/** With more than goes out at a time. */
const fillPantry = () =>
  savePantryStockItems([...getCatalogueItems().values()].slice(0, 200).map((item) => ({ ...item, quantity: 5 })));

function buy(grams: number): void {
  const bought = purchaseOf({
    id: "bag",
    originDeviceId: readDeviceProfile().deviceId,
    localOrder: nextStockActionOrder(readPantryStockLedger().value, getDeviceStore()),
    packages: [grams],
    facts: { ingredientId: flour.id },
  });
  writeStorageBatch([purchaseList.planWrite([...purchaseList.read().value, bought])]);
}

type Act = () => unknown;

interface Case {
  readonly before?: readonly Act[];
  /** Without a network. The phone is the first to have one again. */
  readonly phone?: readonly Act[];
  readonly home: readonly Act[];
  /** On the home base, once it belongs to the new household and before the first exchange. */
  readonly meanwhile?: readonly Act[];
  readonly amount: number;
}

beforeEach(noteSharedChanges);

test.each<[string, Case]>([
  [
    "one has cooked what another found gone",
    {
      before: [() => correct(500), () => correct(1000)],
      phone: [() => correct(700)],
      home: [() => cook(700)],
      amount: 400,
    },
  ],
  [
    "one has counted what was there before another went shopping",
    { phone: [() => count(100)], home: [() => buy(100), () => cook(70)], amount: 170 },
  ],
  [
    "somebody cooks before the new household knows of the last count",
    { home: [fillPantry, () => count(100), () => count(70)], meanwhile: [() => cook(40)], amount: 40 },
  ],
])("a kitchen that goes from one household into another keeps its amounts: %s", async (_, acts) => {
  const earlier = createTestHousehold(["Home", "Phone"]);
  const [home, phone] = earlier.devices as [TestDevice, TestDevice];
  const perform = ({ store }: TestDevice, list: readonly Act[] = []) => {
    use(store);
    for (const act of list) act();
  };
  const sync = async () => {
    for (const device of [phone, home, phone, home]) await syncDevice(device, earlier.service);
  };
  perform(home, acts.before);
  await sync();
  perform(phone, acts.phone);
  perform(home, acts.home);
  await sync();

  const { service, devices } = createTestHousehold(["Restored", "New"]);
  const [restored, other] = devices as [TestDevice, TestDevice];
  for (const key of [...STOCK_KEYS, STORAGE_KEYS.pantryState]) {
    const text = home.store.getItem(key);
    if (text) restored.store.setItem(key, text);
  }
  perform(restored, acts.meanwhile);
  expect(readAmount()).toBe(acts.amount);
  for (const device of [restored, other]) {
    // Whoever is about to put the device away has its changes sent before all else.
    await syncDevice(device, service, undefined, true);
    expect(readAmount()).toBe(acts.amount);
  }
});
