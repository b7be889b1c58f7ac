import { beforeEach, expect, test } from "vitest";
import { readPantryProfiles } from "../pantry/pantryReaders";
import { installDeviceStore } from "../testing/deviceStore";
import { addMissingToPantry, deleteMissingIngredient } from "./missingIngredients";
import { recipeOf } from "./testing";
import { saveNewRecipeToVault, saveRecipeToVault } from "./vault/vaultSaves";
import { readRecipeVault } from "./vault/vaultStore";

beforeEach(() => void installDeviceStore());

/** Every pantry but the catalogue's, with its ingredients. */
const listPantries = () =>
  readPantryProfiles()
    .value.filter(({ id }) => id !== "master")
    .map(({ name, items }) => [name, ...items.map((item) => `${item.name} ${item.quantity} ${item.unit}`)]);

test("a missing ingredient goes into a pantry without stock, also one that nobody knows, and never twice", async () => {
  expect(await addMissingToPantry({ name: " tomatoes ", targetPantryProfileId: "my-pantry" })).toBe(
    "tomatoes added to pantry.",
  );
  await addMissingToPantry({ name: "Ouma's secret", newPantryName: " Shed " });
  await addMissingToPantry({ name: "ouma's secret", targetPantryProfileId: "my-pantry" });
  expect(listPantries()).toEqual([
    ["My Pantry", "Tomato 0 g", "Ouma's secret 0 g"],
    ["Shed", "Ouma's secret 0 g"],
  ]);
});

test.each([
  [{ name: " ", newPantryName: "Shed" }, "Choose an ingredient to add."],
  [{ name: "Salt", newPantryName: " " }, "Choose an available pantry"],
  [{ name: "Salt", targetPantryProfileId: "gone" }, "Choose an available pantry"],
])("%o is refused", async (request, reason) => {
  await expect(addMissingToPantry(request)).rejects.toThrow(reason);
});

test("an ingredient is deleted from the recipe as it stands by now, and a deleted recipe stays deleted", async () => {
  const lines = ["2 onions", "1 egg", "1 carrot", "1 onion", "1 tsp saffron"];
  const { recipe } = saveNewRecipeToVault({ ...recipeOf(lines), id: "" });
  const onion = { name: "Onion", sourceIndexes: [0, 3] };
  const saffron = { name: "Saffron", sourceIndexes: [4] };
  const others = recipe.ingredients.filter(({ name }) => name !== "Egg");
  saveRecipeToVault({
    ...recipe,
    ingredients: others.map((row) => (row.name === "Saffron" ? { ...row, quantity: 2 } : row)),
  });
  expect(await deleteMissingIngredient(recipe, saffron)).toBe("Saffron deleted from this recipe.");
  expect(await deleteMissingIngredient(recipe, saffron)).toBe("Saffron was not found in this recipe.");
  expect(await deleteMissingIngredient(recipe, onion)).toBe("Onion deleted from this recipe.");
  expect(readRecipeVault().value[0]?.ingredients.map(({ name }) => name)).toEqual(["Carrot"]);
  expect(await deleteMissingIngredient(recipe, onion)).toBe("Onion was not found in this recipe.");
  expect(await deleteMissingIngredient({ ...recipe, id: "gone" }, onion)).toBe("Onion was not found in this recipe.");
  expect(readRecipeVault().value).toHaveLength(1);
});
