import { useState } from "react";
import { expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import { findConnectedMilIngredientById } from "../../catalogue/identity/lookup";
import { render } from "../../testing/render";
import { MatchIngredientField } from "./MatchIngredientField";

const field = page.getByRole("combobox", { name: "Match ingredient" });

type FormProps = { productName: string; onTake: (food: string | undefined) => void };

function Form({ productName, onTake }: FormProps) {
  const [id, setId] = useState<string>();
  const take = (next: string | undefined) => {
    onTake(findConnectedMilIngredientById(next ?? "")?.ingredientName);
    setId(next);
  };
  return (
    <>
      <MatchIngredientField productName={productName} ingredientId={id} onSelect={take} />
      <button type="button">Next</button>
    </>
  );
}

/** Each food that the field gives its form. */
function open(productName: string) {
  const taken: (string | undefined)[] = [];
  render(<Form productName={productName} onTake={(food) => taken.push(food)} />);
  return taken;
}

test.each([
  ["ginger beer", "Ginger Beer"],
  ["coconut milk", "Coconut Milk"],
  ["gin", "Gin"],
  ["pork sausag", undefined],
])("%s, typed letter by letter, is taken as a whole once the field is left", async (typed, food) => {
  const taken = open("Unknown");
  await field.click();
  await userEvent.keyboard(typed);
  expect(taken.every((name) => name === undefined)).toBe(true);
  await page.getByRole("button", { name: "Next" }).click();
  expect(taken.at(-1)).toBe(food);
  await expect.element(field).toHaveValue(food ?? typed);
});

test("of what is typed and what is pressed, the pressed food counts", async () => {
  const taken = open("Cream cheese plain");
  await field.click();
  await userEvent.keyboard("cream");
  await page.getByRole("option", { name: /^Cream Cheese/ }).click();
  await page.getByRole("button", { name: "Next" }).click();
  await field.fill("");
  await userEvent.keyboard("cream");
  await userEvent.keyboard("{Escape}");
  await page.getByRole("button", { name: "Use Cream Cheese" }).click();
  await page.getByRole("button", { name: "Next" }).click();
  expect(taken.filter(Boolean)).toEqual(["Cream Cheese", "Cream Cheese"]);
});

test("Enter takes a whole name, and a letter more lets go of it", async () => {
  const taken = open("Unknown");
  await field.click();
  await userEvent.keyboard("butter{Enter}");
  expect(taken.at(-1)).toBe("Butter");
  await userEvent.keyboard("n");
  expect(taken.at(-1)).toBe(undefined);
});
