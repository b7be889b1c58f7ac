import { expect, test, vi } from "vitest";
import { findConnectedMilIngredientByExactName } from "../identity/lookup";
import { convertCountRequirement } from "./countRequirements";

const APPLE = "ING-000035";
const rows = vi.hoisted(() => new Map<string, unknown[]>());
vi.mock("../ingredientRows", async (importActual) => ({
  ...(await importActual<object>()),
  getDefaultWeights: (id: string) => rows.get(id) ?? [],
}));

function weigh(ingredientId: string, forms: Record<string, number>, weightUnit = "gram") {
  const list = Object.entries(forms).map(([formOrUnit, defaultWeight]) => ({ formOrUnit, defaultWeight, weightUnit }));
  rows.set(ingredientId, list);
}

test.each([
  ["a half that the line counts beats the whole", "2 apple halves, peeled", { each: 100, half: 40 }, 40],
  ["a half after the comma doesn't", "2 apples, cut into halves", { each: 100, half: 40 }, 100],
  ["nor one that only garnishes", "2 apples garnished with halves", { each: 100, half: 40 }, 100],
  ["the ingredient's own word comes before the default", "", { default: 90, apple: 100 }, 100],
  ["a default row serves every form", "", { default: 90 }, 90],
  ["a whole piece is better than a recipe's reference", "", { "recipe reference": 80, "whole dried": 70 }, 70],
  ["a whole tin is no piece", "", { "whole tin": 400 }, undefined],
  ["rows that disagree are no answer", "", { medium: 100, whole: 120 }, undefined],
  ["rows that agree are one", "", { medium: 100, whole: 100 }, 100],
  ["a size that a row doesn't know weighs as usual", "1 small apple", { each: 100 }, 100],
  ["a weight of nothing is none", "", { each: 0 }, undefined],
])("%s", (_case, context, forms, grams) => {
  weigh(APPLE, forms);
  const result = convertCountRequirement({ quantity: 1, sourceUnit: "", ingredientId: APPLE, context });
  expect(result.ok ? result.quantity : undefined).toBe(grams);
});

test.each([
  ["juice of 2 lemons", { each: 100, "juice of 1": 45 }, 90],
  ["juice from 2 lemons", { "juice of 1": 45 }, 90],
  ["zest of 2 lemons", { "juice of 1": 45 }, undefined],
  ["2 lemon juice", { "juice of 1": 45 }, undefined],
  ["juice of 2 lemons", { "juice of 1": 45, "Juice of 1": 50 }, undefined],
])("%s, where lemons give %j, is %s ml", (context, forms, ml) => {
  weigh(findConnectedMilIngredientByExactName("Lemon")!.ingredientId, forms, "ml");
  const result = convertCountRequirement({ quantity: 2, sourceUnit: "", ingredientName: "Lemon Juice", context });
  expect(result.ok ? `${result.quantity} ${result.unit}` : undefined).toBe(ml && `${ml} ml`);
});
