import type { Page } from "playwright-core";

type Ingredient = readonly [quantity: string, unit: string, name: string];

/** Types a recipe into the open editor and saves it. */
export async function typeRecipe(page: Page, title: string, ingredients: readonly Ingredient[]): Promise<void> {
  const button = (name: string) => page.getByRole("button", { name, exact: true });
  const field = (name: string) => page.getByRole("textbox", { name, exact: true });
  await page.getByRole("textbox", { name: "Recipe name" }).fill(title);
  for (const [index, [quantity, unit, name]] of ingredients.entries()) {
    if (index > 0) await button("Add ingredient").tap();
    await field("Quantity").nth(index).fill(quantity);
    await field("Unit").nth(index).fill(unit);
    await field("Ingredient name").nth(index).fill(name);
  }
  await field("Step 1").fill("Cook it.");
  await button("Save recipe").tap();
  await page.getByRole("dialog").waitFor({ state: "detached" });
}
