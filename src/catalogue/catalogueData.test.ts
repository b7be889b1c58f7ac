import { expect, test } from "vitest";
import { followRedirects, resolveConnectedMilIngredientId } from "./catalogueData";

test.each([
  ["a chain is followed to its end", { A: "B", B: "C" }, "A", "C"],
  ["a circle ends where it began", { A: "B", B: "A" }, "A", "A"],
  ["a circle entered from outside ends at its entrance", { X: "A", A: "B", B: "A" }, "X", "A"],
  ["an id may redirect to itself", { A: "A" }, "A", "A"],
])("redirects: %s", (_case, redirects, id, expected) => {
  expect(followRedirects(id, new Map(Object.entries(redirects)))).toBe(expected);
});

test("a retired id gives the id that stands for it, everything else comes back as it was", () => {
  expect(resolveConnectedMilIngredientId("ING-001603")).toBe("ING-001257");
  for (const id of ["ING-001257", "ing-001603", " ING-001603", "pantry-custom-1", "constructor", "", undefined, null]) {
    expect(resolveConnectedMilIngredientId(id)).toBe(id);
  }
});
