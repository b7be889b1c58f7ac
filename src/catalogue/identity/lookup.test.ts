import { expect, test } from "vitest";
import { normalizeConnectedMilKey, toConnectedMilInflectionKey } from "./keys";
import {
  findConnectedMilIngredientByExactName,
  findConnectedMilIngredientById,
  findConnectedMilIngredientByNameOrAlias,
  getConnectedMilAliasesForIngredient,
  isConnectedMilConflict,
  resolveConnectedMilIngredientIdentity,
} from "./lookup";
import { buildTestCatalogue } from "./testCatalogue";

test.each([
  ["GREEK Yogurt", "greek yoghurt", "greek yoghurt"],
  ["Greek Yogurts", "greek yogurts", "greek yogurt"],
  ["Red Chillies", "red chilli", "red chilli"],
  ["chilli chili chile chille chillie chilly chily chilis chiles chilles chilies chilys", "chilli ".repeat(12).trim()],
  ["Salt &amp; Pepper", "salt and pepper", "salt and pepper"],
  ["Bird’s Eye Chilli", "birds eye chilli", "bird eye chilli"],
  ["Bird's Eye Chilli", "birds eye chilli", "bird eye chilli"],
  ["Crème Fraîche", "creme fraiche", "creme fraiche"],
  ["JalapeÃ±o", "jalapeno", "jalapeno"],
  ["Weißwurst", "wei wurst", "wei wurst"],
  ["  Olive   Oil (extra-virgin) ", "olive oil extra virgin", "olive oil extra virgin"],
  ["Cherry Tomatoes and Bay Leaves", "cherry tomatoes and bay leaves", "cherry tomato and bay leaf"],
  ["berries pies ties glasses mangoes axes", "berries pies ties glasses mangoes axes", "berry pie tie glass mango axe"],
  [
    "hummus swiss cassis haggis manis gas",
    "hummus swiss cassis haggis manis gas",
    "hummus swiss cassis haggis manis gas",
  ],
  ["cookies molasses peaches", "cookies molasses peaches", "cooky molass peach"],
  ["!? 酱油", "", ""],
  [undefined, "", ""],
])("keys of %j", (text, key, inflectionKey = key) => {
  expect(normalizeConnectedMilKey(text)).toBe(key);
  expect(toConnectedMilInflectionKey(text)).toBe(inflectionKey);
});

test.each([
  ["a name beats another's alias", "Rocket", "A"],
  ["whose shared plural finds nothing", "Rockets", undefined],
  ["an alias of two ingredients gives the later row's", "Arugula", "C"],
  ["whose shared plural finds nothing either", "Arugulas", undefined],
  ["a plural finds its one ingredient", "cherry tomatoes", "D"],
  ["an unsafe alias finds nothing", "Love Apple", undefined],
  ["an alias of an ingredient that is gone finds nothing", "Ghost", undefined],
  ["a text without a key finds nothing", "醋", undefined],
  ["an inherited member is no name", "constructor", undefined],
])("identity: %s", (_case, text, id) => {
  const catalogue = buildTestCatalogue({ A: "Rocket", B: "Salad Leaf", C: "Wild Rocket", D: "Cherry Tomato" }, [
    ["B", "Rocket"],
    ["B", "Arugula"],
    ["C", "Arugula"],
    ["D", "Love Apple", false],
    ["gone", "Ghost"],
    ["D", "酱油"],
  ]);
  expect(resolveConnectedMilIngredientIdentity(text, catalogue)?.ingredientId).toBe(id);
});

test("only the identity look-up knows plurals, only the exact one ignores aliases", () => {
  expect(findConnectedMilIngredientByNameOrAlias("Coriander Leafs")).toBeUndefined();
  expect(findConnectedMilIngredientByNameOrAlias("cilantro")?.ingredientName).toBe("Coriander Leaf");
  expect(findConnectedMilIngredientByExactName("cilantro")).toBeUndefined();
  expect(findConnectedMilIngredientByExactName("CORIANDER leaf")?.ingredientName).toBe("Coriander Leaf");
  expect(getConnectedMilAliasesForIngredient("ING-000347")).toEqual(
    expect.arrayContaining(["Cilantro", "Coriander Leaves"]),
  );
  expect(getConnectedMilAliasesForIngredient("constructor")).toEqual([]);
});

test("a stored id finds its ingredient, also after it was retired", () => {
  expect(findConnectedMilIngredientById("ING-001603")?.ingredientId).toBe("ING-001257");
  for (const id of ["ing-001257", " ING-001257", "pantry-custom-1", "constructor", ""]) {
    expect(findConnectedMilIngredientById(id)).toBeUndefined();
  }
});

test("conflict terms are compared by key, plurals are not", () => {
  for (const text of ["Baking Soda", "baking-soda"]) expect(isConnectedMilConflict("ING-000064", text)).toBe(true);
  expect(isConnectedMilConflict("ING-000064", "Baking Sodas")).toBe(false);
  expect(isConnectedMilConflict("ing-000064", "Baking Soda")).toBe(false);
  expect(isConnectedMilConflict("ING-000064", "")).toBe(false);
});
