import { beforeEach, expect, test, vi } from "vitest";
import { compareProductDatabases } from "./compareDatabases";
import { toReadValues } from "./comparedSources";
import { countFamiliesOnce } from "./comparePhotos";

const RICE = "6001120000011";
const ask = vi.fn<typeof fetch>();
beforeEach(() => {
  vi.stubGlobal("fetch", ask.mockReset());
});
const compare = (barcode = RICE) => compareProductDatabases(barcode, new AbortController().signal);
const answer = (gtin: string, sources: readonly object[]) =>
  ask.mockResolvedValue(new Response(JSON.stringify({ ok: true, comparison: { gtin, sources } })));

test("each database speaks for itself, its size with its unit, and one that is down says so", async () => {
  const product = { productName: "Rice ", packageQuantity: 33, packageUnit: "cl" };
  answer(`0${RICE}`, [
    { providerLabel: "Open Food Facts", status: "found", product },
    { providerLabel: "UPCitemdb", status: "unavailable" },
  ]);
  expect(await compare()).toEqual([
    { name: "Open Food Facts", values: { name: "Rice", size: "330", unit: "ml" } },
    { name: "UPCitemdb", values: {}, problem: "Temporarily unavailable" },
  ]);
  answer("4006381333931", []);
  await expect(compare()).rejects.toThrow("a different product");
  ask.mockClear();
  await expect(compare("123")).rejects.toThrow("valid product barcode");
  expect(ask).not.toHaveBeenCalled();
});

test("two answers of one family count once", () => {
  const read = (family: string) => ({ name: family, values: { name: "Rice" }, family });
  expect(countFamiliesOnce([read("qwen"), read("gemma"), read("qwen")]).map(({ problem }) => problem)).toEqual([
    undefined,
    undefined,
    expect.stringContaining("already answered"),
  ]);
});

test("a printed price is taken over with its currency only where that is a code", () => {
  const none = { barcodeFormat: null, packageLabel: null, unitPrice: null, unitPriceUnit: null, shopName: null };
  const read = {
    ...none,
    barcode: null,
    name: "Rice",
    brand: null,
    packageQuantity: 1,
    packageUnit: "kg",
    packageCount: 1,
  };
  const valuesOf = (currency: string) => toReadValues({ ...read, totalPrice: 40, currency });
  expect(valuesOf("zar")).toEqual({
    name: "Rice",
    size: "1",
    unit: "kg",
    packageCount: "1",
    totalPrice: "40",
    currency: "ZAR",
  });
  expect(valuesOf("R")).not.toHaveProperty("currency");
});
