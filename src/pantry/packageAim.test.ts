import { expect, test } from "vitest";
import type { PackageSize } from "../catalogue/catalogueRecords";
import { aimAtPackage } from "./packageAim";

const bag = (id: string, size: number): PackageSize => ({ id, size, unit: "g", label: "bag", active: true });
const [small, large] = [bag("a", 500), bag("b", 1000)];

test.each([
  ["stands where it stood", [small, large], { size: large, index: 1 }, "b"],
  ["has moved up", [large], { size: large, index: 1 }, "b"],
  ["was changed meanwhile", [small, bag("b", 2000)], { size: large, index: 1 }, undefined],
])("a package that %s", (_, lines, aim, aimedId) => {
  expect(aimAtPackage(lines, aim, "g")).toEqual({ lines, aimedId });
});

test("a new package gets one empty line, also where there was one already", () => {
  const { lines, aimedId } = aimAtPackage([small], {}, "g");
  expect(lines).toMatchObject([small, { id: aimedId, size: 0, unit: "g" }]);
  expect(aimAtPackage(lines, {}, "g")).toEqual({ lines, aimedId });
});
