import "../../../shell/ui/styles/kit.css";
import { beforeEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { MASTER_PANTRY_ID, MY_PANTRY_ID } from "../../../storage/keys";
import { withStoredData } from "../../../storage/withStoredData";
import { choose, openApp } from "../../../testing/openApp";
import { addPantryIngredientsToProfile } from "../../membership";
import { pantryPart } from "../../pagePart";
import { createEmptyCustomPantryProfile, deleteCustomPantryProfile } from "../../pantryEditing";
import { savePantryItemStock } from "../../pantryOperations";
import { readPantryState, saveLoadedPantryIds } from "../../pantryState";

const FLOUR = "ING-000017";
const APPLE = "ING-000035";
const EGG = "ING-000459";

const button = (name: string | RegExp) => page.getByRole("button", { name, exact: typeof name === "string" });
const tick = (name: string) => page.getByRole("checkbox", { name: `Select ${name}`, exact: true });
const destination = page.getByRole("combobox", { name: "Pantry destination" });
const outcome = (text: string) => expect.element(page.getByText(text)).toBeVisible();
const heldBy = (pantryId: string) => readPantryState().value.profiles.find(({ id }) => id === pantryId)?.ingredientIds;

let freezer: string;
let cupboard: string;
beforeEach(async () => {
  await page.viewport(1280, 900);
  freezer = createEmptyCustomPantryProfile("Freezer").profile.id;
  cupboard = createEmptyCustomPantryProfile("Cupboard").profile.id;
  addPantryIngredientsToProfile([FLOUR, APPLE, EGG], MY_PANTRY_ID);
  savePantryItemStock(FLOUR, { quantity: 300 });
  saveLoadedPantryIds([MY_PANTRY_ID, MASTER_PANTRY_ID]);
  await openApp(pantryPart);
  await choose("Pantry");
  await button("Organize").click();
});

test("ingredients go to a pantry by the shortcut, by dragging and by ticks, and out again with their stock kept", async () => {
  await destination.selectOptions("Freezer");
  await button("Add All-Purpose Flour to Freezer").click();
  await button("Add to pantry").click();
  await outcome("All-Purpose Flour was added to Freezer. Its other pantry locations and stock quantity were kept.");
  await expect.element(button("All-Purpose Flour is already in Freezer")).toBeDisabled();
  await expect.poll(() => document.activeElement?.textContent).toContain("All-Purpose Flour");

  const area = page.getByRole("region", { name: "Organize ingredients in a pantry" });
  await button(/^Apple ?0 g/).dropTo(area);
  await outcome("Apple was added to Freezer. Its other pantry locations and stock quantity were kept.");
  await tick("Egg").click();
  await button("Add selected").click();
  await outcome("1 ingredient added to Freezer.");
  expect(heldBy(freezer)).toEqual([FLOUR, APPLE, EGG]);

  await button(/^Freezer: Add destination/).click();
  await expect.element(button(/^Freezer: Viewing and remove mode/)).toBeVisible();
  await button(/^Apple ?0 g/).dropTo(area);
  await button("Remove All-Purpose Flour from Freezer").click();
  await button("Remove from pantry").click();
  await outcome("All-Purpose Flour was removed from Freezer. Its stock and other pantry locations were kept.");
  expect(heldBy(freezer)).toEqual([APPLE, EGG]);
  // The card is gone, and the next one has the focus.
  await expect.poll(() => document.activeElement?.textContent).toContain("Apple");
  expect(heldBy(MY_PANTRY_ID)).toEqual([FLOUR, APPLE, EGG]);
  expect(readPantryState().value.stock.find(({ id }) => id === FLOUR)?.quantity).toBe(300);
});

test("ticks are for one destination only, and one that is gone has to be chosen anew", async () => {
  await destination.selectOptions("Freezer");
  for (const name of ["All-Purpose Flour", "Apple", "Egg"]) await tick(name).click();
  await outcome("3 selected");
  for (const other of ["Cupboard", "Freezer"]) {
    await destination.selectOptions(other);
    await outcome("Tick the ingredients you want to add together.");
    await expect.element(tick("Apple")).not.toBeChecked();
  }
  await destination.selectOptions("Cupboard");
  await withStoredData(() => deleteCustomPantryProfile(cupboard));
  await expect.element(destination).toHaveDisplayValue("Choose a pantry");
  await expect.element(button(/^Add Apple to/)).not.toBeInTheDocument();
});

test("a pantry made for it is the destination at once, and none is when it is given up", async () => {
  await destination.selectOptions("Freezer");
  await destination.selectOptions("+ Add new pantry");
  await button("Close viewer").click();
  await expect.element(destination).toHaveDisplayValue("Choose a pantry");
  await destination.selectOptions("+ Add new pantry");
  await page.getByRole("textbox", { name: "New pantry name" }).fill("Braai box");
  await userEvent.keyboard("{Enter}");
  await outcome(
    "Braai box created as an empty pantry and opened for Stock Control. Add ingredients from the Pantry page by dragging a card or using its circled +.",
  );
  await button("Close viewer").click();
  await expect.element(destination).toHaveDisplayValue("Braai box");
  await expect.element(button(/^Braai box: Add destination/)).toBeVisible();
});
