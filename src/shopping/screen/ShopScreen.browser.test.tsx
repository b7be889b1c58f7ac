import "../../shell/ui/styles/kit.css";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { pantryPart } from "../../pantry/pagePart";
import { adjustPantryItemStock, savePantryItemStock } from "../../pantry/pantryOperations";
import { pantryItem, recipeOf } from "../../recipes/testing";
import { STORAGE_KEYS } from "../../storage/keys";
import { writeStoredString } from "../../storage/storedValues";
import { choose, openApp } from "../../testing/openApp";
import { shoppingPart } from "../pagePart";
import { readShoppingItems } from "../shoppingList";
import { addManualShoppingItem } from "../shoppingOperations";

const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const tick = (name: string) => page.getByRole("checkbox", { name: `${name} in trolley` });
const names = () => readShoppingItems().value.map(({ name }) => name);

async function openShop(...items: readonly string[]) {
  const frame = await openApp(pantryPart, shoppingPart);
  for (const item of items) addManualShoppingItem(item);
  await choose("Shop");
  return frame;
}

test("search finds rows and whole groups, and what is folded away stays so", async () => {
  await openShop("Milk", "Rice", "Soap");
  // A press on the title goes to the arrow beside it.
  await page.getByRole("heading", { name: "Dairy & Eggs" }).click({ force: true });
  const search = page.getByRole("combobox", { name: "Search" });
  await search.fill("dairy");
  await userEvent.keyboard("{Enter}");
  await expect.element(button("Expand shopping group Dairy & Eggs")).toBeVisible();
  await expect.element(tick("Rice")).not.toBeInTheDocument();
  await button("Expand shopping group Dairy & Eggs").click();
  await expect.element(tick("Milk")).toBeVisible();
  await search.fill("SOA");
  await page.getByRole("option", { name: "Soap" }).click();
  await expect.element(page.getByRole("status")).toHaveTextContent("Showing Soap.");
  await expect.element(tick("Milk")).not.toBeInTheDocument();
  await search.fill("caviar");
  await expect.element(page.getByText("Try a different search.")).toBeVisible();
  expect(names()).toEqual(["Milk", "Rice", "Soap"]);
});

test("what was sent to a long list stands in sight, whatever was searched for or folded away", async () => {
  const { page: app } = await openShop(...Array.from({ length: 20 }, (_, at) => `Tea ${at}`));
  await page.getByRole("combobox", { name: "Search" }).fill("Tea 1");
  await choose("Pantry");
  const send = (...lines: readonly string[]) =>
    app.actions.addMissingToShopping!(recipeOf(lines, { title: "Cake", recipeRef: "#001" }), 4);
  expect(await send("200 g butter")).toBe("");
  await expect.element(page.getByRole("heading", { name: "#001 Cake" })).toBeInViewport();
  await button("Collapse shopping group #001 Cake").click();
  await choose("Pantry");
  expect(await send("200 g butter")).toBe("");
  await expect.element(tick("Butter")).toBeInViewport();
  expect(await send()).toBe("There are no missing ingredients to add.");
});

test("a row is removed and the list reset only when the user confirms it", async () => {
  await openShop("Milk", "Soap");
  await button("Remove Soap from shopping list").click();
  await button("Cancel").click();
  expect(names()).toEqual(["Milk", "Soap"]);
  await button("Remove Soap from shopping list").click();
  await button("Remove").click();
  await expect.element(page.getByRole("status")).toHaveTextContent("Soap removed from the shopping list.");
  await button("Reset List").click();
  await button("Reset").click();
  await expect.element(page.getByText("No shopping items")).toBeVisible();
  expect(names()).toEqual([]);
});

test("a row opens its ingredient, in the order of the list, and says when there is none", async () => {
  await openShop("Milk", "Batteries", "Butter");
  await button("Milk").click();
  await button("Next ingredient").click();
  await expect.element(page.getByRole("dialog", { name: "Butter" })).toBeVisible();
  await expect.element(button("Next ingredient")).toBeDisabled();
  await button("Close viewer").click();
  await button("Batteries").click();
  await button("OK").click();
  await expect.element(tick("Batteries")).toBeVisible();
});

test("a list that can't be read is shown as kept, and a tick that can't be stored is told", async () => {
  await openShop("Milk");
  await expect.element(tick("Milk")).toBeVisible();
  const { setItem } = Storage.prototype;
  Storage.prototype.setItem = () => {
    throw new DOMException("Full", "QuotaExceededError");
  };
  await tick("Milk").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("The tick could not be saved.");
  Storage.prototype.setItem = setItem;
  await expect.element(tick("Milk")).not.toBeChecked();

  writeStoredString(STORAGE_KEYS.shoppingItems, "{}");
  await expect.element(page.getByText("Your shopping list could not be read")).toBeVisible();
  await expect.element(button("Reset List")).not.toBeInTheDocument();
});

test("what has expired is bought anew, also after low stock or a package was added", async () => {
  const { page: app } = await openApp(pantryPart, shoppingPart);
  await app.updateSettings({ pantryDateTrackingEnabled: true });
  const [flour, egg] = ["Flour", "Egg"].map((name) => pantryItem(name, 0));
  adjustPantryItemStock(flour!.id, 500, { kind: "manual-adjustment", expiryDate: "2020-01-01" });
  adjustPantryItemStock(egg!.id, 2);
  savePantryItemStock(egg!.id, { minimumStock: 6 });
  await expect.poll(() => app.data.getState().packageDateReminders.length).toBe(1);
  for (const id of ["bread", "cake"]) await app.actions.addMissingToShopping!(recipeOf(["300 g flour"], { id }), 4);
  const needed = () => readShoppingItems().value.map(({ name, quantity }) => `${quantity} ${name}`);
  expect(needed()).toEqual([`600 ${flour!.name}`]);
  await choose("Shop");
  await button("Low Stock").click();
  await button("Open Egg pantry ingredient card").click();
  await button("Close viewer").click();
  await button("Add to Shopping List").click();
  await expect.element(page.getByRole("status")).toHaveTextContent("1 low-stock item added.");
  expect(needed()).toEqual([`600 ${flour!.name}`, "4 Egg"]);
  await button(flour!.name).click();
  await button("Edit").last().click();
  await button("Add to Shop").first().click();
  await expect.element(page.getByText(/added to shopping list\./)).toBeVisible();
  expect(needed()).toEqual([`600 ${flour!.name}`, "4 Egg"]);
});
