import { useState } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { recipeIngredient, savedRecipe } from "../../recipes/testing";
import { render } from "../../testing/render";
import { IngredientsCard } from "./IngredientsCard";

function Review() {
  const [recipe, edit] = useState(savedRecipe({ ingredients: [recipeIngredient({ name: "Leek", quantity: 1 })] }));
  return <IngredientsCard rows={recipe.ingredients} edit={edit} say={() => {}} />;
}

test("a new ingredient is typed at once and to its end, though a shorter word is food as well", async () => {
  render(<Review />);
  await page.getByRole("button", { name: "Add Ingredient" }).click();
  await userEvent.keyboard("2{Tab}{Tab}eggplants");
  await expect.element(page.getByLabelText("Ingredient", { exact: true }).last()).toHaveValue("eggplants");
  await expect.element(page.getByText("2 eggplants")).toBeVisible();
});
