/*
 * Runs the app in a real browser with four subjects and follows settings from the press to the
 * stored record. The tests find controls by the names a user hears or sees, and compare what is
 * shown with `stored`. Saving is asynchronous, so stored values are polled unless a visible
 * message has already told that the save is done.
 */
import "../../shell/ui/styles/kit.css";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { homePart } from "../../home/pagePart";
import { pantryPart } from "../../pantry/pagePart";
import { createEmptyCustomPantryProfile } from "../../pantry/pantryEditing";
import { resolveDefaultStockPantryId } from "../../pantry/writeTarget";
import { recipeScreensPart } from "../../recipes/screen/pagePart";
import type { PageFrame } from "../../shell/createPage";
import { shoppingPart } from "../../shopping/pagePart";
import { openApp } from "../../testing/openApp";
import { readSettingsRecords } from "../settings";

const button = (name: string | RegExp) => page.getByRole("button", { name });
/**
 * Exact, because a name otherwise matches as a part: "Pantry" would also find longer labels that
 * contain it.
 */
const tick = (name: string) => page.getByRole("checkbox", { name, exact: true });
/**
 * Looks inside the menu, since a button of the same name may stand elsewhere on the page.
 */
const group = (name: string) => page.getByRole("navigation", { name: "Settings" }).getByRole("button", { name });
/**
 * Reads the records anew at each call and not the state of the page, so a value that is merely
 * shown can't pass for a saved one.
 */
const stored = () => readSettingsRecords().merged;

async function openSettings(): Promise<PageFrame> {
  // The subjects given here decide which groups Settings can show.
  const frame = await openApp(homePart, pantryPart, recipeScreensPart, shoppingPart);
  frame.page.navigateToScreen("settings");
  return frame;
}

test("only the groups and rows that a subject obeys are shown, each with its own settings", async () => {
  await openSettings();
  await expect.element(group("Shop")).toBeVisible();
  const names = document.querySelectorAll('[aria-label="Settings"] strong');
  // Setup, Devices and Cook are in the table too, but none of the opened subjects brings rows for
  // them.
  expect([...names].map(({ textContent }) => textContent)).toEqual(["Global", "Home", "Pantry", "Recipes", "Shop"]);
  await group("Pantry").click();
  await tick("Page: Search bar").click();
  await expect.poll(() => stored().pantryShowSearch).toBe(false);
  // The three search bars share the row id `page-search`. The row of Pantry must change its own
  // setting alone.
  expect(stored()).toMatchObject({ recipeShowSearch: true, shopShowSearch: true });
  await expect.element(page.getByText("Unlock Recipe")).not.toBeInTheDocument();
});

test("a group closes by its title and by Escape, and the focus is on its button again", async () => {
  await openSettings();
  // Functions, so that each way of closing runs in its turn, after the group has been opened
  // again.
  for (const close of [
    () => page.getByRole("heading", { name: "Global" }).click(),
    () => userEvent.keyboard("{Escape}"),
  ]) {
    await group("Global").click();
    await expect.element(page.getByLabelText("Appearance")).toBeVisible();
    await close();
    await expect.element(page.getByLabelText("Appearance")).not.toBeInTheDocument();
    await expect.element(group("Global")).toHaveFocus();
  }
});

test("Settings opens at the row that it was opened for, also at one that stands in a dialog", async () => {
  const { page: app } = await openSettings();
  // Goes by way of the dashboard, so Settings is left and entered again with a new target each
  // time.
  const openAt = (itemId: string) => {
    app.navigateToScreen("dashboard");
    app.navigateToScreen("settings", { settingsTarget: { sectionId: "pantry", itemId } });
  };
  openAt("card-current-stock");
  await expect.poll(() => document.activeElement?.getAttribute("data-setting-id")).toBe("card-current-stock");
  await expect.element(tick("Card: Current Stock")).toBeInViewport();
  // The table has no row with this id. It reaches a row as `target`, which then shows the field
  // that belongs to it.
  openAt("date-warning-period");
  await expect.element(page.getByRole("combobox", { name: "Date Warning Period" })).toBeVisible();
});

test("the servings are saved in their bounds when the field is left, and an emptied field changes nothing", async () => {
  await openSettings();
  await group("Global").click();
  const field = page.getByLabelText("Default Recipe Servings");
  // The order matters: the emptied field comes last and must keep the 1000 that the line before it
  // has saved.
  for (const [typed, servings] of [
    ["2.5", 3],
    ["0", 1],
    ["2000", 1000],
    ["", 1000],
  ] as const) {
    await field.fill(typed);
    // Enter leaves the field, which saves, and the focus comes back once the saving is over.
    await userEvent.keyboard("{Enter}");
    await expect.element(page.getByText(`Default recipe servings set to ${servings}.`)).toBeVisible();
    await expect.element(field).toHaveFocus();
    await expect.element(field).toHaveValue(String(servings));
    expect(stored().defaultRecipeServings).toBe(servings);
  }
});

test("on a full device the old value returns, and the message says why", async () => {
  await openSettings();
  await group("Global").click();
  // Put in place only after the app has opened, so that starting up can still write its records.
  const full = vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("Full", "QuotaExceededError");
  });
  await page.getByLabelText("Appearance").selectOptions("Dark Kitchen");
  await expect.element(page.getByRole("alert")).toBeVisible();
  full.mockRestore();
  // The dark theme was shown while the save ran. With the save refused, the optimistic value is
  // dropped and the saved one is back.
  await expect.element(page.getByLabelText("Appearance")).toHaveValue("fresh");
  await expect.element(page.getByText("Appearance set to")).not.toBeInTheDocument();
  await expect.element(page.getByRole("main")).toHaveAttribute("data-theme", "fresh");
});

test("one pantry always stays shown, and new stock goes to the one chosen", async () => {
  const frame = await openSettings();
  // A second pantry is needed, or there would be nothing to choose from.
  const { id } = createEmptyCustomPantryProfile("Garage").profile;
  await group("Pantry").click();
  await button("Choose (2)").click();
  await tick("Pantry").click();
  // With "Pantry" already off, this would clear the last tick. It is refused, and Garage remains
  // as the default.
  await tick("Garage").click();
  await expect.element(page.getByRole("alert")).toHaveTextContent("At least 1 pantry must be selected.");
  await expect.element(page.getByLabelText("Default pantry")).toHaveValue(id);
  await button("Save").click();
  await expect.element(button("Choose (1)")).toBeVisible();
  await expect.poll(() => resolveDefaultStockPantryId(frame.page.data.getState().pantryProfiles)).toBe(id);
});

test("Home is put back after a question", async () => {
  await openSettings();
  await group("Home").click();
  await tick("Search Bar").click();
  await expect.poll(() => stored().homeVisibility.searchBar).toBe(false);
  await button("Reset").click();
  // The first press only asks, so nothing may have changed yet.
  expect(stored().homeVisibility.searchBar).toBe(false);
  // Both buttons have the same name now. The one in the question comes last in the document.
  await button("Reset").last().click();
  await expect.poll(() => stored().homeVisibility.searchBar).toBe(true);
});
