import { beforeEach, expect, test } from "vitest";
import { installDeviceStore } from "../testing/deviceStore";
import { getCatalogueItems } from "./catalogueItems";
import { choosePurchaseMethod, createIngredientForm, readTypedStock, toStockSave } from "./ingredientForm";
import { readProductStockSnapshot, saveIngredientStockEdit } from "./stockEditing";

const FLOUR = "ING-000017";
const MILK = "ING-000816";
const EGG = "ING-000459";

beforeEach(() => {
  installDeviceStore();
});

test("a saved form comes back as it was", () => {
  const seen = readProductStockSnapshot(FLOUR);
  const form = {
    ...createIngredientForm(seen),
    quantity: 1500,
    minimumStock: 0,
    alwaysInStock: true,
    notes: "Top shelf",
    packageSizes: [
      { id: "sack", size: 12.5, unit: "kg", label: "bag", active: true },
      { id: "empty", size: 0, unit: "g", label: "bag", active: true },
    ],
  };
  const { snapshot } = saveIngredientStockEdit(toStockSave(form, seen));
  expect(createIngredientForm(snapshot)).toEqual({ ...form, packageSizes: form.packageSizes.slice(0, 1) });

  const loose = choosePurchaseMethod(createIngredientForm(snapshot), "loose-by-weight");
  const { ingredient } = saveIngredientStockEdit(toStockSave(loose, snapshot));
  expect(ingredient).toMatchObject({ purchaseRule: { method: "loose-by-weight" }, roundShoppingToPackageSize: false });
});

test.each([
  ["paprika in jars of 40 g", "Paprika", 10],
  ["milk in cartons of a litre", "Milk", 250],
  ["rice by the kilogram", "Rice", 250],
  ["eggs by the dozen", "Egg", 2],
])("the proposed minimum leaves a full package alone: %s", (_what, name, minimumStock) => {
  const { id } = [...getCatalogueItems().values()].find((item) => item.name === name)!;
  expect(createIngredientForm(readProductStockSnapshot(id)).minimumStock).toBe(minimumStock);
});

test.each<[string, string, unit: string, quantity: number, typed: number | undefined]>([
  ["flour", FLOUR, "g", 500, 500],
  ["milk by weight", MILK, "g", 976, 1000],
  ["eggs by weight", EGG, "g", 500, 10],
  ["eggs by volume", EGG, "ml", 500, undefined],
  ["no amount, which must not empty what is there", FLOUR, "g", 0, undefined],
])("what was typed of %s becomes stock in the ingredient's own unit", (_name, id, unit, quantity, typed) => {
  expect(readTypedStock({ name: "", unit, quantity }, getCatalogueItems().get(id)!).quantity).toBe(typed);
});

test("everything else that was typed is kept too", () => {
  const item = getCatalogueItems().get(MILK)!;
  const bottle = { id: "bottle", size: 750, unit: "ml", label: "bottle", active: true } as const;
  const input = { name: "milk", unit: "ml", notes: "Full cream", alwaysInStock: true, packageSizes: [bottle] };
  expect(readTypedStock(input, item)).toEqual({
    notes: "Full cream",
    alwaysInStock: true,
    packageSizes: [...item.packageSizes!, bottle],
  });
});
