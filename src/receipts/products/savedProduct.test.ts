import { beforeEach, expect, test } from "vitest";
import type { ProductProfile } from "../../products/productRecords";
import { savedPackage } from "../../products/testing";
import { STORAGE_KEYS } from "../../storage/keys";
import { installDeviceStore } from "../../testing/deviceStore";
import { findSavedProductByBarcode } from "./savedProduct";

const BARCODE = "036000291452";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const confirmed = (members: Partial<ProductProfile> & { id: string }) =>
  savedPackage({
    barcode: BARCODE,
    packageQuantity: 1.5,
    packageUnit: "kg",
    packageEvidenceSource: "manual",
    ...members,
  });

function find(...records: readonly ProductProfile[]) {
  store.setItem(STORAGE_KEYS.productCatalogue, JSON.stringify(records));
  return findSavedProductByBarcode(`0${BARCODE}`);
}

test("a package that somebody has confirmed is known by its barcode, with its size", () => {
  expect(find(confirmed({ id: "Bakpro" }))).toMatchObject({ name: "Bakpro", quantity: 1500, unit: "g" });
});

test.each<[what: string, members: Partial<ProductProfile>]>([
  ["nobody has confirmed it", { packageEvidenceSource: undefined }],
  ["it has no size", { packageQuantity: undefined }],
  ["it waits for its ingredient", { status: "needs-mil-match" }],
  ["its ingredient is unknown", { ingredientId: "ING-999999" }],
  [
    "its ingredient is one of the household's own, which is gone",
    { ingredientId: "pantry-custom-1", ingredientSource: "custom", ownedCustomIngredientId: "pantry-custom-1" },
  ],
  ["it has no name yet", { productName: "New Pantry Product" }],
])("it is not while %s", (_what, members) => {
  expect(find(confirmed({ id: "Bakpro", ...members }))).toBeUndefined();
});

test("the newest counts, and two that were saved at once have to agree", () => {
  const [old, later] = ["2027-01-01T08:00:00.000Z", "2027-01-02T08:00:00.000Z"];
  const kilo = { packageQuantity: 1 };
  expect(
    find(confirmed({ id: "a", updatedAt: old }), confirmed({ id: "b", updatedAt: later, ...kilo }))?.quantity,
  ).toBe(1000);
  expect(find(confirmed({ id: "b" }), confirmed({ id: "a" }))?.profile.id).toBe("a");
  expect(find(confirmed({ id: "a" }), confirmed({ id: "b", ...kilo }))).toBeUndefined();
});

test("products that can't be read are no unknown product", () => {
  store.setItem(STORAGE_KEYS.productCatalogue, "[{");
  expect(() => findSavedProductByBarcode(BARCODE)).toThrow("could not be read safely");
});
