import { readdirSync, readFileSync } from "node:fs";
import { expect, test } from "vitest";
import { parseRecipeText } from "../recipeText";

/** Each file holds a recipe as it was copied, and below the line what a person would have typed. */
const FOLDER = new URL("./samples/", import.meta.url);

test.each(readdirSync(FOLDER))("%s", (file) => {
  const [page = "", typed = ""] = readFileSync(new URL(file, FOLDER), "utf8").split("\n=====\n");
  expect(typeOut(page)).toBe(typed.trim());
});

function typeOut(page: string): string {
  const { ingredients, instructions, instructionGroups, notes, servings, timing } = parseRecipeText(page);
  const facts = { servings, ...timing };
  let part: string | undefined;
  const rows = ingredients.flatMap(({ quantity, unit, name, optional, component }) => {
    const row = [quantity, unit, name, optional ? "(optional)" : ""].filter((text) => text !== "").join(" ");
    const heading = component !== part && component ? [`${component}:`] : [];
    part = component;
    return [...heading, row];
  });
  const steps = instructions.flatMap((step, index) => {
    const group = instructionGroups.find(({ startIndex }) => startIndex === index);
    return group ? [`${group.name}:`, step] : [step];
  });
  const stated = Object.entries(facts).flatMap(([name, value]) => (value ? `${name} ${value}` : []));
  return [stated.join(", "), rows.join("\n"), steps.join("\n"), notes].filter(Boolean).join("\n\n");
}
