import { expect, test } from "vitest";
import { suggestValues } from "../compare/comparedSources";
import type { ProductProfile } from "../productRecords";
import { createReviewForm, type ReviewForm } from "../reviewForm";
import type { NativeScan } from "../scans/scanRecords";
import type { ScannedInboxRecord } from "./inboxRecords";
import { isWeighedProduct, openInboxRecord, openReceivedProduct } from "./reviewSubject";

const TIME = "2027-01-01T08:00:00.000Z";
const RICE: ProductProfile = {
  schemaVersion: 1,
  id: "rice",
  barcode: "6001120000011",
  productName: "Tastic Rice",
  status: "ready",
  packageQuantity: 1,
  packageUnit: "kg",
  createdAt: TIME,
  updatedAt: TIME,
};

const sent = (members: object = {}): NativeScan => ({
  schemaVersion: 1,
  id: "sent",
  kind: "product",
  pageCount: 1,
  sourceDeviceId: "phone",
  capturedAt: TIME,
  updatedAt: TIME,
  ...members,
});

test("what a phone made out fills the form, and a package that the household knows keeps its name and size", () => {
  const seen = {
    barcode: "06001120000011",
    name: "TASTK RlCE",
    packageQuantity: "0,9",
    packageUnit: "kg",
    totalPrice: 40,
  };
  const { profile, values, knownBy } = openReceivedProduct(sent(seen), [RICE]);
  expect(profile).toBe(RICE);
  expect(values).toEqual({ barcode: "06001120000011", totalPrice: "40" });
  expect(knownBy).toBeTruthy();

  const other = openReceivedProduct(sent(seen), [{ ...RICE, status: "needs-product-details" }]);
  expect(other).toMatchObject({
    isNew: false,
    knownBy: undefined,
    values: { name: "TASTK RlCE", size: "0.9", unit: "kg" },
  });
  const fresh = openReceivedProduct(sent(seen), []);
  expect(fresh).toMatchObject({ isNew: true, profile: { barcode: "06001120000011" } });
  expect(openReceivedProduct(sent({ ...seen, name: 5, currency: {} }), []).profile.id).toBe(fresh.profile.id);
});

test("a record whose saved package is gone keeps its food, name and size", () => {
  const record: ScannedInboxRecord = {
    schemaVersion: 1,
    id: "waiting",
    source: "pantry",
    status: "ready-to-stock",
    barcode: "",
    productName: "Tastic Rice",
    productProfileId: "rice",
    ingredientId: "ING-001172",
    ingredientName: "Basmati Rice",
    packageCount: 1,
    packageQuantity: 33,
    packageUnit: "cl",
    createdAt: TIME,
    updatedAt: TIME,
  };
  const { profile, isNew, values } = openInboxRecord(record, []);
  expect(profile).toMatchObject({ id: "rice", ingredientId: "ING-001172", ingredientSource: "mil" });
  expect([isNew, values]).toEqual([true, { name: "Tastic Rice", size: "330", unit: "ml" }]);
  expect(openInboxRecord(record, [RICE])).toEqual({ record, profile: RICE });
});

test("only codes that shops print stand for weighed goods", () => {
  expect(isWeighedProduct(sent({ variableWeight: true }), "021000658831")).toBe(false);
  expect(isWeighedProduct(sent(), "2012345006607")).toBe(true);
  expect(isWeighedProduct(sent({ variableWeight: true }), "")).toBe(true);
});

test("what is read in the photos leaves alone what somebody has typed, and a size goes with its unit", () => {
  const opened: ReviewForm = { ...createReviewForm(RICE, undefined, "ZAR"), name: "", brand: "Tastic" };
  const read = { name: "Basmati Rice", brand: "Other", size: "2", unit: "kg", totalPrice: "40", currency: "ZAR" };
  const typed = { ...opened, unit: "g" };
  const { form } = suggestValues({ opened, form: typed }, read);
  expect(form).toMatchObject({ name: "Basmati Rice", brand: "Tastic", size: "1", unit: "g", totalPrice: "40" });
  expect(suggestValues({ opened, form: { ...opened, name: "Rice" } }, read).form.name).toBe("Rice");
});
