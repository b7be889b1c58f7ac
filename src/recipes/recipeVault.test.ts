import fc from "fast-check";
import { beforeEach, expect, test } from "vitest";
import { STORAGE_KEYS } from "../storage/keys";
import { installDeviceStore } from "../testing/deviceStore";
import type { SavedRecipe } from "./recipeRecords";
import { applyRecipeTimingBackfill, readSavedRecipe, upgradeRecipeVault } from "./recipeVault";
import { recipeIngredient, savedRecipe } from "./testing";
import { mergeLegacyRecipeVault } from "./vault/legacyRecipeMerge";
import {
  ensureUniqueRecipeReferences,
  formatRecipeTitleWithReference,
  getNextRecipeReference,
  getRecipeReference,
} from "./vault/recipeReferences";
import { saveRecipeToVault } from "./vault/vaultSaves";
import { assertRecipeVaultReadable, readRecipeVault, writeRecipeVault } from "./vault/vaultStore";

const KEY = STORAGE_KEYS.recipes;
const LEGACY_KEY = "provendi-ai-cook-vault-recipes";

let store: Storage;
beforeEach(() => {
  store = installDeviceStore();
});

const keep = (recipes: unknown, key: string = KEY) => store.setItem(key, JSON.stringify(recipes));
const stored = () => JSON.parse(store.getItem(KEY)!) as SavedRecipe[];
const references = (recipes: readonly SavedRecipe[]) => recipes.map(({ recipeRef }) => recipeRef);
const numbered = (...refs: (string | undefined)[]) =>
  refs.map((recipeRef, at) => savedRecipe({ id: `recipe-${at}`, recipeRef }));

test("every device gives the same numbers, whatever the order of its list", () => {
  const recipe = fc.record({
    recipeRef: fc.constantFrom(undefined, "", "#001", " #002 ", "#002", "#005"),
    createdAt: fc.constantFrom(undefined, "2027-01-01T08:00:00.000Z", "2027-01-02T08:00:00.000Z"),
  });
  const lists = fc.array(recipe, { maxLength: 8 }).chain((fields) => {
    const recipes = fields.map((each, at) => savedRecipe({ id: `recipe-${at}`, ...each }));
    return fc.tuple(fc.constant(recipes), fc.shuffledSubarray(recipes, { minLength: recipes.length }));
  });
  const numbersOf = (list: readonly SavedRecipe[]) =>
    new Map(ensureUniqueRecipeReferences(list).recipes.map(({ id, recipeRef }) => [id, recipeRef!.trim()]));
  fc.assert(
    fc.property(lists, ([recipes, shuffled]) => {
      const numbers = numbersOf(recipes);
      expect(numbersOf(shuffled)).toEqual(numbers);
      expect(new Set(numbers.values()).size).toBe(recipes.length);
      // A number that people know is changed only where two recipes had it.
      expect([...numbers.values()]).toEqual(
        expect.arrayContaining(references(recipes).flatMap((ref) => ref?.trim() || [])),
      );
    }),
  );
});

test.each([
  ["the older recipe keeps a number", ["#001", "2027-02-01"], ["#001", "2027-01-01"], ["#002", "#001"]],
  ["of two that are equally old, the first id", ["#001", "2027-01-01"], ["#001", "2027-01-01"], ["#001", "#002"]],
  ["one without a number takes a free one", [undefined, "2027-01-01"], ["#001", "2027-02-01"], ["#002", "#001"]],
  ["the lowest", ["#003", "2027-01-01"], [undefined, "2027-01-01"], ["#003", "#001"]],
])("numbers: %s", (_, first, second, expected) => {
  const recipes = [first, second].map(([recipeRef, createdAt], at) =>
    savedRecipe({ id: `recipe-${at}`, recipeRef, createdAt }),
  );
  expect(references(ensureUniqueRecipeReferences(recipes).recipes)).toEqual(expected);
});

test("a new recipe takes the lowest free number; one without a number is shown by its place", () => {
  expect(getNextRecipeReference(numbered("#002", "#003"))).toBe("#001");
  expect(
    getNextRecipeReference(numbered(...Array.from({ length: 999 }, (_, at) => `#${`${at + 1}`.padStart(3, "0")}`))),
  ).toBe("#1000");
  const list = numbered("#009", undefined);
  expect(getRecipeReference(list[1]!, list)).toBe("#002");
  expect(formatRecipeTitleWithReference(list[1]!)).toBe("#001 Pancakes");
});

test("reading drops repeated rows and gives missing numbers, and the next change stores them", () => {
  const row = recipeIngredient({ sourceIngredientLine: "Flour" });
  const kept = [savedRecipe({ ingredients: [row, row] })];
  keep(kept);
  const { value } = readRecipeVault();
  expect(value).toEqual([savedRecipe({ recipeRef: "#001", ingredients: [row] })]);
  expect(readRecipeVault().value).toBe(value);
  expect(stored()).toEqual(kept);
  writeRecipeVault([...value, savedRecipe({ id: "recipe-2" })]);
  expect(stored()[0]).toEqual(value[0]);
});

test("a recipe without times has none, and none comes with an edit", () => {
  keep([{ ...savedRecipe(), createdAt: "", updatedAt: null }]);
  const [recipe] = readRecipeVault().value;
  expect(recipe).not.toHaveProperty("createdAt");
  saveRecipeToVault({ ...recipe!, title: "Waffles" });
  expect(stored()).toMatchObject([{ title: "Waffles", updatedAt: expect.any(String) }]);
  expect(stored()[0]).not.toHaveProperty("createdAt");
});

test("a recipe stays the same object until it changes, also when another window writes the list", () => {
  keep([savedRecipe({ id: "a", recipeRef: "#001" }), savedRecipe({ id: "b", recipeRef: "#002" })]);
  const [a, b] = readRecipeVault().value;
  keep([a, { ...b, title: "Soup" }]);
  const [nextA, nextB] = readRecipeVault().value;
  expect(nextA).toBe(a);
  expect(nextB).toMatchObject({ id: "b", title: "Soup" });

  const written = writeRecipeVault([nextA!, savedRecipe({ id: "c", tags: ["youtube"] })]);
  expect(readRecipeVault().value).toBe(written);
  // Only the new recipe went through the rules.
  expect(stored()).toEqual([a, expect.objectContaining({ recipeRef: "#002", recipeBookIds: ["video-recipes"] })]);
});

test("older recipes are brought up to date, one at a time or all together", () => {
  const old = { recipeRef: "#001", importerVersion: 3, ingredients: [recipeIngredient({ name: "butter" })] };
  keep([savedRecipe({ ...old, id: "a" }), savedRecipe({ ...old, id: "b", recipeRef: "#002" })]);
  expect(readSavedRecipe("a")).toMatchObject({ importerVersion: 4, ingredients: [{ canonicalName: "Butter" }] });
  expect(stored().map(({ importerVersion }) => importerVersion)).toEqual([3, 3]);
  expect(readSavedRecipe("gone")).toBeNull();
  expect(upgradeRecipeVault().changed).toBe(true);
  expect(stored()[1]).toMatchObject({ importerVersion: 4, diraVersion: 3, guscVersion: 2 });
  expect(upgradeRecipeVault().changed).toBe(false);
});

test("times are filled in where a recipe has none", () => {
  keep([
    savedRecipe({ id: "a", recipeRef: "#001", timing: { prepMinutes: 10 } }),
    savedRecipe({ id: "b", recipeRef: "#002" }),
  ]);
  const entries = ["a", "b", "gone"].map(
    (recipeId) => ({ recipeId, timing: { cookMinutes: 5 }, timingSource: "structured-data" }) as const,
  );
  expect(applyRecipeTimingBackfill(entries).changedCount).toBe(1);
  expect(stored().map(({ timing }) => timing)).toEqual([{ prepMinutes: 10 }, { cookMinutes: 5 }]);
});

test("members that a stored recipe lacks are there for its readers", () => {
  keep([{ id: "recipe-1", title: "Soup", ingredients: [] }]);
  expect(readRecipeVault().value[0]).toMatchObject({
    title: "Soup",
    tags: [],
    instructions: [],
    notes: "",
    servings: 0,
  });
});

test.each([
  ["an ingredient without a name", { ingredients: [recipeIngredient({ name: " " })] }],
  ["an amount that is nothing", { ingredients: [{ ...recipeIngredient(), displayQuantity: null }] }],
  ["a version in words", { importerVersion: "4" }],
])("a recipe with %s hides itself alone, and stays as it is while others change", (_, members) => {
  const odd = JSON.parse(JSON.stringify({ ...savedRecipe({ id: "odd" }), ...members }));
  keep([odd, savedRecipe({ id: "a", recipeRef: "#001" })]);
  expect(readRecipeVault()).toMatchObject({ value: [{ id: "a" }], odd: [odd] });
  applyRecipeTimingBackfill([{ recipeId: "a", timing: { cookMinutes: 5 }, timingSource: "ocr" }]);
  expect(stored()).toEqual([odd, expect.objectContaining({ id: "a", timing: { cookMinutes: 5 } })]);
});

test.each([
  ["half a list", '[{"id":'],
  ["no list", "{}"],
])("%s makes the list unreadable, and nothing writes over it", (_, text) => {
  store.setItem(KEY, text);
  keep([savedRecipe()], LEGACY_KEY);
  expect(readRecipeVault()).toMatchObject({ status: "malformed", value: [] });
  for (const change of [
    assertRecipeVaultReadable,
    () => writeRecipeVault([savedRecipe()]),
    () => readSavedRecipe("recipe-1"),
    upgradeRecipeVault,
    () => applyRecipeTimingBackfill([{ recipeId: "recipe-1", timing: { cookMinutes: 5 }, timingSource: "ocr" }]),
    () => mergeLegacyRecipeVault({ allowLegacyMerge: true }),
  ]) {
    expect(change).toThrow(/^Provendi stopped before changing an unreadable recipe vault: ./);
  }
  expect(store.getItem(KEY)).toBe(text);
  expect(store.getItem(LEGACY_KEY)).not.toBeNull();
});

test("recipes of the older layout are merged once; a different one of the same id is kept beside the present one", () => {
  const present = savedRecipe({ id: "same", recipeRef: "#001" });
  const legacy = [
    { ...present, recipeRef: "#009", importerVersion: 1 },
    savedRecipe({ id: "new" }),
    savedRecipe({ id: "other", title: "Soup" }),
  ];
  keep([present, savedRecipe({ id: "other", recipeRef: "#002" })]);
  const ids = () => stored().map(({ id }) => id);
  const merged = ["same", "other", "new", "other-legacy-recovered"];
  for (const round of [1, 2]) {
    keep(legacy, LEGACY_KEY);
    expect(mergeLegacyRecipeVault(), `round ${round}`).toMatchObject({ migrated: true });
    expect(ids()).toEqual(merged);
    expect(store.getItem(LEGACY_KEY)).toBeNull();
  }
  keep([savedRecipe({ id: "other", title: "Stew" })], LEGACY_KEY);
  mergeLegacyRecipeVault();
  expect(ids()).toEqual([...merged, "other-legacy-recovered-2"]);
  expect(new Set(references(stored())).size).toBe(5);
});

test("an odd recipe of the older layout keeps no other away, and moves into today's list as it stands", () => {
  const odd = { id: "odd", title: "Odd", ingredients: null };
  keep([savedRecipe({ id: "soup" }), odd as never], LEGACY_KEY);
  mergeLegacyRecipeVault({ allowLegacyMerge: true });
  expect(readRecipeVault().value.map(({ id }) => id)).toEqual(["soup"]);
  expect(readRecipeVault().odd).toEqual([odd]);
  expect(store.getItem(LEGACY_KEY)).toBeNull();
});

test("where nothing is merged, the old key goes and a list is there", () => {
  keep([savedRecipe()], LEGACY_KEY);
  expect(mergeLegacyRecipeVault({ allowLegacyMerge: false })).toEqual({ migrated: false, recipes: [] });
  expect([store.getItem(KEY), store.getItem(LEGACY_KEY)]).toEqual(["[]", null]);

  store.setItem(LEGACY_KEY, "{");
  expect(mergeLegacyRecipeVault).toThrow(`an unreadable legacy recipe vault (${LEGACY_KEY}): `);
  expect(store.getItem(LEGACY_KEY)).toBe("{");
});
