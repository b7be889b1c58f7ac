import "../../shell/ui/styles/kit.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { recipeOf } from "../../recipes/testing";
import { shoppingPart } from "../../shopping/pagePart";
import { addManualShoppingItem, addMissingIngredientsToShoppingList } from "../../shopping/shoppingOperations";
import { findLayoutFaults, showAt } from "../../testing/layout";
import { choose, openApp } from "../../testing/openApp";
import { saveCustomPantryItemToProfiles } from "../customIngredients";
import { pantryPart } from "../pagePart";
import { createEmptyCustomPantryProfile } from "../pantryEditing";
import { savePantryItemStock } from "../pantryOperations";

const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });

const LONG = "Ouma Magdalena van der Westhuizen's extraordinarily hot chutney";
const LONG_WORD = "Donaudampfschifffahrtsgesellschaftskapitänsfrühstückspfannkuchen";

test.each([
  { layout: "phone", width: 360, text: 100 },
  { layout: "phone", width: 360, text: 200 },
  { layout: "tablet", width: 600, text: 200 },
  { layout: "desktop", width: 1280, text: 100 },
  { layout: "desktop", width: 1280, text: 200 },
])("$layout in $width px with text of $text %: Pantry, an ingredient and the shopping list fit", async (device) => {
  await showAt(device);
  createEmptyCustomPantryProfile("The chest freezer in the garage");
  saveCustomPantryItemToProfiles({ name: LONG, unit: "g", quantity: 350 });
  savePantryItemStock("ING-000017", { quantity: 100, minimumStock: 500 });
  addMissingIngredientsToShoppingList(
    recipeOf(["200 g bacon", "2 large onions"], { title: LONG_WORD }),
    [],
    4,
    "metric",
  );
  addManualShoppingItem("Kindergartengeburtstagsluftballons");

  await openApp(pantryPart, shoppingPart);
  document.querySelector<HTMLElement>("[data-device-layout]")!.dataset.deviceLayout = device.layout;
  const expectFit = async (what: string) => {
    await Promise.allSettled(document.getAnimations().map(({ finished }) => finished));
    expect(findLayoutFaults(), what).toEqual([]);
  };

  await choose("Pantry");
  await button("Show all Pantry").click();
  await expectFit("cards and the list of pantries");
  await button("List view").click();
  await expectFit("lines");
  await button("Organize").click();
  await page.getByRole("combobox", { name: "Pantry destination" }).selectOptions("The chest freezer in the garage");
  await expectFit("lines on their way to another pantry");
  await button("Card view").click();
  await expectFit("cards on their way to another pantry");
  await button("Organize").click();
  await page.getByRole("combobox", { name: "Search" }).fill("Magdalena");
  await userEvent.keyboard("{ArrowDown}{Enter}");
  await expect.element(page.getByRole("dialog", { name: LONG })).toBeVisible();
  await expectFit("an ingredient");
  await button("Edit").last().click();
  await expectFit("its editor");
  await button("Cancel edits").click();
  await button("Close viewer").click();
  await button("New Pantry").click();
  const manager = page.getByRole("dialog", { name: "Kitchen Manager" });
  await expect.element(manager).toBeVisible();
  await expectFit("the form for a new pantry");
  await page.getByRole("combobox", { name: "Pantries and ingredients task" }).selectOptions("Stock Control");
  await manager.getByRole("searchbox").fill("all-purpose flour");
  await manager.getByRole("button", { name: "All-Purpose Flour", exact: true }).click();
  await expectFit("packages to count");
  await button("Close viewer").click();
  await button("Add Ingredient Manually").click();
  await expectFit("the form for an own ingredient");
  await button("Cancel").click();
  await choose("Shop");
  await expect.element(page.getByRole("checkbox", { name: "Bacon in trolley" })).toBeVisible();
  await expectFit("the shopping list");
});
