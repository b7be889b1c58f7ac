/*
 * Walks one new household through the whole life of a recipe in a real page: typed in, matched,
 * saved, found again after a reload, renamed and deleted. The app is started once for the file and
 * closed at the end. The test is one long chain, so each step works on what the step before has
 * saved, and a failure early on stops the rest.
 */
import type { Page } from "playwright-core";
import { afterAll, beforeAll, expect, test } from "vitest";
import { type RunningApp, startApp } from "./support/app";

let app: RunningApp;
beforeAll(async () => {
  app = await startApp();
});
afterAll(() => app.close());

/**
 * The text is matched as one unbroken piece, so "Gran's koeksisters" doesn't find the card once it
 * is called "Gran's best koeksisters".
 */
const card = (page: Page, title: string) => page.locator(".pv-recipe-card", { hasText: title });
const dialog = (page: Page, name: string) => page.getByRole("dialog", { name });

async function openRecipes(page: Page): Promise<void> {
  await page.getByRole("button", { name: "Recipes", exact: true }).tap();
}

test("a new household types in a family recipe, matches its odd ingredient, finds it again, changes and deletes it", async () => {
  const page = await app.open("phone");
  await openRecipes(page);
  await page.getByRole("button", { name: "Add recipe manually" }).tap();

  const editor = dialog(page, "Add Recipe Manually");
  await editor.getByLabel("Recipe name").fill("Gran's koeksisters");
  await editor.getByLabel("Quantity").fill("500");
  await editor.getByLabel("Unit").fill("g");
  await editor.getByLabel("Ingredient name").fill("flour");
  await editor.getByRole("button", { name: "Add ingredient" }).tap();
  // There are two fields with this label by now, and the new row's is the last.
  await editor.getByLabel("Ingredient name").last().fill("Tannie's secret spice");
  await editor
    .getByRole("textbox", { name: "Step 1", exact: true })
    .fill("Plait the dough, fry it and dip it in cold syrup.");
  await editor.getByRole("button", { name: "Use Braai Spice" }).tap();

  // Listening starts before the reload, as the question could otherwise come and go unseen. The
  // timer lets evaluate return first, so that it doesn't wait on a page which is held up by the
  // question.
  const question = page.waitForEvent("dialog");
  await page.evaluate(() => void setTimeout(() => location.reload()));
  const asked = await question;
  expect(asked.type()).toBe("beforeunload");
  // Dismissing means staying: the reload is given up and the form keeps what was typed, which is
  // then saved.
  await asked.dismiss();
  await editor.getByRole("button", { name: "Save recipe" }).tap();
  await editor.waitFor({ state: "detached" });
  // The two are flour and the odd spice; a new household has neither in its pantry.
  await card(page, "Gran's koeksisters").getByText("2 Ingredients Away").waitFor();

  await page.reload();
  await openRecipes(page);
  await card(page, "Gran's koeksisters").tap();
  const recipe = dialog(page, "Gran's koeksisters");
  await recipe.getByRole("button", { name: "Braai Spice" }).waitFor();
  await recipe.getByRole("button", { name: "Edit", exact: true }).last().tap();
  const changes = dialog(page, "Edit Recipe");
  await changes.getByLabel("Recipe name").fill("Gran's best koeksisters");
  // Going back leaves the edit unsaved. Opening Recipes again must bring the dialog back with the
  // new name still in it.
  await page.goBack();
  await page.getByRole("heading", { name: "Home" }).waitFor();
  await openRecipes(page);
  expect(await changes.getByLabel("Recipe name").inputValue()).toBe("Gran's best koeksisters");
  // A count doesn't wait. It means something here because the field above was read first, so the
  // dialog is already on the screen.
  expect(await changes.getByText("was deleted on another device").count()).toBe(0);
  await changes.getByRole("button", { name: "Save changes" }).tap();
  await changes.waitFor({ state: "detached" });

  await card(page, "Gran's best koeksisters").tap();
  const renamed = dialog(page, "Gran's best koeksisters");
  await renamed.getByRole("button", { name: "Delete" }).tap();
  await page.getByRole("button", { name: "Delete from Provendi" }).tap();
  await page.getByText("Recipe deleted from the recipe library.").waitFor();
  await page.getByText("No recipes saved yet").waitFor();
  expect(page.scriptErrors).toEqual([]);
});
